// The bundler reads the settings in .env by itself; Jest has to be told.
require('@expo/env').loadProjectEnv(process.cwd(), {silent: true});

/** Unit and component tests run as the browser build would; e2e/ belongs to Playwright. */
module.exports = {
  preset: 'jest-expo/web',
  // These packages come as modules only.
  transformIgnorePatterns: [
    '/node_modules/(?!(react-native|@react-native|@react-native-community|expo|@expo|@noble))',
    '/node_modules/@react-native/babel-preset/',
  ],
  testMatch: ['<rootDir>/{src,server,scripts}/**/*.test.{ts,tsx}'],
};
