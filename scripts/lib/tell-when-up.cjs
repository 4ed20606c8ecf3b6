/** Loaded into Expo's own process: tells `npm start` once Expo has printed its code and its keys. */
const {write} = process.stdout;

process.stdout.write = function (text, ...more) {
  const done = write.call(this, text, ...more);
  if (String(text).includes('Logs for your project will appear')) {
    process.stdout.write = write;
    process.send?.('up');
  }
  return done;
};
