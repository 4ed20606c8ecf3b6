/*
 * Checks which addresses may be loaded, first against a given server, then through the decoding
 * step with the configured one.
 */
import {isSafePage, pageToLoad} from './webPages';

// Plain http passes only if the server uses it too and the whole host name is equal; the port
// isn't compared.
test.each([
  ['https://a.example/', 'https://api.example/v1', true],
  ['http://a.example/', 'https://api.example/v1', false],
  ['http://api.example/', 'https://api.example/v1', false],
  ['http://localhost:8090/', 'http://localhost:8090/v1', true],
  ['http://192.168.0.7:8090/signon', 'http://192.168.0.7:8090/v1', true], // tried on a phone
  ['http://192.168.0.8:8090/', 'http://192.168.0.7:8090/v1', false],
  ['http://192.168.0.7.a.example/', 'http://192.168.0.7:8090/v1', false],
  ['file:///etc/x', 'http://localhost:8090/v1', false],
  ['javascript:1', 'http://localhost:8090/v1', false],
  ['', '', false],
])('a page is loaded only when nobody can listen: %s beside %s', (address, server, isSafe) => {
  expect(isSafePage(address, server)).toBe(isSafe);
});

// A lone percent sign makes decoding throw, and the text is then judged as it came.
test('an address is read before it is judged', () => {
  expect(pageToLoad('https%3A%2F%2Fa.example%2F', true)).toBe('https://a.example/');
  expect(pageToLoad('https://a.example/%', true)).toBe('https://a.example/%');
  expect(pageToLoad('http%3A%2F%2Fa.example%2F', true)).toBe('');
});
