/** Unit and component tests run as the browser build would; e2e/ belongs to Playwright. */
module.exports = {
  preset: 'jest-expo/web',
  testMatch: ['<rootDir>/{src,server,scripts}/**/*.test.{ts,tsx}'],
};
