import {isSafePage, pageToLoad} from './webPages';

test('a page is loaded only when nobody can listen', () => {
  expect(
    [
      'https://a.example/',
      'http://a.example/',
      'http://localhost:8090/',
      'file:///etc/x',
      'javascript:1',
      '',
    ].map(isSafePage),
  ).toEqual([true, false, true, false, false, false]);
  expect(pageToLoad('https%3A%2F%2Fa.example%2F', true)).toBe('https://a.example/');
  expect(pageToLoad('https://a.example/%', true)).toBe('https://a.example/%');
  expect(pageToLoad('http%3A%2F%2Fa.example%2F', true)).toBe('');
});
