// The bundler reads the settings in .env by itself; Jest has to be told.
require('@expo/env').loadProjectEnv(__dirname, {silent: true});

/** Unit and component tests run as the browser build would; e2e/ belongs to Playwright. */
module.exports = {
  preset: 'jest-expo/web',
  testMatch: ['<rootDir>/{src,server,scripts}/**/*.test.{ts,tsx}'],
};
