/*
 * Checks the shape and uniqueness of both kinds of id, and reads the time back out of the second
 * kind.
 */
import {randomUuid, timeUuid} from './random';

test('a random id is a version 4 UUID and never the same twice', () => {
  const ids = Array.from({length: 500}, randomUuid);
  expect(new Set(ids).size).toBe(500);
  for (const id of ids)
    expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
});

test('a time id is a version 1 UUID that tells its time, also when several fall into one millisecond', () => {
  jest.spyOn(Date, 'now').mockReturnValue(Date.UTC(2024, 0, 1));
  const ids = [timeUuid(), timeUuid(), timeUuid()];
  jest.restoreAllMocks();
  const steps = ids.map((id) => {
    const [low, middle, high] = id.split('-');
    // The id holds the lowest part of the time first; the slice drops the version digit.
    return BigInt(`0x${high!.slice(1)}${middle}${low}`);
  });
  expect(steps[0]! / 10_000n - 12_219_292_800_000n).toBe(BigInt(Date.UTC(2024, 0, 1)));
  // The clock stands still, so the second id counts on by one step.
  expect(steps[1]! - steps[0]!).toBe(1n);
  for (const id of ids)
    expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-1[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  expect(new Set(ids).size).toBe(3);
});
