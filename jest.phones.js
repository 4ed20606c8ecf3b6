const {testTimeout, transformIgnorePatterns} = require('./jest.config');

/** These packages have another form for phones, which comes as modules only. */
const ignored = transformIgnorePatterns.map((pattern) =>
  pattern.replace('(?!(', '(?!(react-redux|redux|reselect|'),
);

/** Screens as phones draw them, with the toolkit's own components; everything else is tested as in the browser. */
module.exports = {
  testTimeout,
  projects: ['ios', 'android'].map((platform) => ({
    preset: `jest-expo/${platform}`,
    transformIgnorePatterns: ignored,
    testMatch: ['<rootDir>/src/**/*.phones.tsx'],
  })),
};
