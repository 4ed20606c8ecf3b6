/** Adds what every browser has but Jest's stand-in lacks. */
const {TextDecoder, TextEncoder} = require('node:util');

globalThis.TextEncoder ??= TextEncoder;
globalThis.TextDecoder ??= TextDecoder;
globalThis.requestAnimationFrame ??= (draw) => setTimeout(draw, 16);

// Silences notes for developers, which would fill the output of the tests.
console.debug = () => undefined;
