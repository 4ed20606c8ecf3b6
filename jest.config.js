// The bundler reads the settings in .env by itself; Jest has to be told.
require('@expo/env').loadProjectEnv(process.cwd(), {silent: true});

// Documents show local times; the tests stand in one place, whatever machine runs them.
process.env.TZ = 'America/Chicago';

/** Unit and component tests run as the browser build would; e2e/ belongs to Playwright. */
module.exports = {
  preset: 'jest-expo/web',
  setupFiles: ['<rootDir>/scripts/lib/jestGlobals.js'],
  // Only a fault takes that long, however busy the machine is.
  testTimeout: 240_000,
  // These packages come as modules only.
  transformIgnorePatterns: [
    '/node_modules/(?!(react-native|@react-native|@react-native-community|expo|@expo|@noble))',
    '/node_modules/@react-native/babel-preset/',
  ],
  testMatch: ['<rootDir>/{src,server,scripts}/**/*.test.{ts,tsx}'],
};
