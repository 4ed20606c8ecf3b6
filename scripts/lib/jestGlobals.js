/** What every browser has and Jest's stand-in for one lacks. */
const {TextDecoder, TextEncoder} = require('node:util');

globalThis.TextEncoder ??= TextEncoder;
globalThis.TextDecoder ??= TextDecoder;
globalThis.requestAnimationFrame ??= (draw) => setTimeout(draw, 16);

// Notes for developers of the app, who would drown in them here.
console.debug = () => undefined;
