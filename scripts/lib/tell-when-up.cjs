/** Runs inside Expo's own process. It tells `npm start` when Expo has printed its code and its keys. */
const {write} = process.stdout;

process.stdout.write = function (text, ...more) {
  const done = write.call(this, text, ...more);
  if (String(text).includes('Logs for your project will appear')) {
    process.stdout.write = write;
    process.send?.('up');
  }
  return done;
};
