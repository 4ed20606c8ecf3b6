/** Numbers that somebody types: how they are read and stored, and why some aren't taken. */
import {Questions} from '@/scenariomodel/keys';

/** Phones of some countries have a comma in place of the point. */
const PLAIN_NUMBER = /^(\d+[.,]?\d*|[.,]\d+)$/;

/** Gives NaN for "7-", "-70" or "1.2.3". */
export function typedAmount(text: string): number {
  const typed = text.trim();
  return PLAIN_NUMBER.test(typed) ? Number(typed.replace(',', '.')) : NaN;
}

/**
 * Writes a typed number so that nobody misreads it: ".5" and ",5" as 0.5, because they might be read as 5; and "1.0" as
 * 1, not as 10. Any other text stays.
 */
export function typedNumber(text: string): string {
  const amount = typedAmount(text);
  return Number.isNaN(amount) ? text.trim() : String(amount);
}

/** Units of what a patient is given. Nobody gives 0, but a measured value, a setting or a rate may be 0. */
const GIVEN = /^(m?c?g|units|mEq|mls?|J|Joules)$/;

/** Why a typed value isn't taken, or nothing. A blood pressure by palpation has no second half. */
export function valueFault({id, unit = ''}: {id?: unknown; unit?: string}, typed: string): string {
  const text = typed.trim();
  if (!text || (id === Questions.BLOOD_PRESSURE && /^[-p]$/i.test(text))) return '';
  if (/^[1-9]\d{0,2},\d{3}$/.test(text)) return `Enter ${text.replace(',', '')} or ${typedNumber(text)}`;
  if (GIVEN.test(unit)) return typedAmount(text) > 0 ? '' : 'Enter a number above 0';
  if (unit === '%' && typedAmount(text) > 100) return 'Enter a number up to 100';
  return typedAmount(text) >= 0 ? '' : 'Enter a number';
}
