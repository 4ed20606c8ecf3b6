/**
 * Sets the lint rules for the app, its server, scripts and tests, on top of Expo's. The project's
 * own rules come in as a plugin called app. Entries apply from top to bottom, and where two of
 * them set the same rule for a file, the later one replaces the earlier with all its options. So
 * the broad entries stand first, and the exceptions for single folders and files follow.
 */
const expo = require('eslint-config-expo/flat');
const {defineConfig, globalIgnores} = require('eslint/config');

const {floors} = require('./scripts/lint/floors.mjs');
const {noCycle} = require('./scripts/lint/imports.mjs');
const {operationsByImport} = require('./scripts/lint/operations.mjs');

const toolkitTexts = {
  name: 'react-native',
  importNames: ['Text', 'TextInput'],
  message: 'Use the ones of @/ui: they ignore the system font size, as the design needs.',
};
/**
 * No entry below makes an exception for this one, so it holds in all TypeScript files of src.
 */
const toolkitModal = {
  name: 'react-native',
  importNames: ['Modal', 'Alert'],
  message: 'Use ModalPage, Layer or showDialog: a dialog would lie unseen beneath the one of the toolkit.',
};
const toolkitTouchables = {
  name: 'react-native',
  importNames: [
    'Button',
    'Pressable',
    'TouchableHighlight',
    'TouchableNativeFeedback',
    'TouchableOpacity',
    'TouchableWithoutFeedback',
  ],
  message: 'Use Touchable or Button of @/ui: they can be hit, and say what they are.',
};
const toolkitPlatform = {
  name: 'react-native',
  importNames: ['Platform'],
  message: 'Only src/platform asks which platform it runs on.',
};

const inApp = [toolkitTexts, toolkitTouchables, toolkitModal, toolkitPlatform];
/**
 * Builds the whole ban anew without one entry, because a later entry's options replace the earlier
 * ones and don't add to them. With toolkitPlatform, src/platform may import Platform, but Text,
 * Modal and Pressable stay banned. Without an argument nothing is left out. The comparison is by
 * identity, so pass one of the constants above, not a copy.
 */
const except = (allowed) => ({
  'no-restricted-imports': ['error', {paths: inApp.filter((path) => path !== allowed)}],
});

module.exports = defineConfig([
  globalIgnores(['dist/', 'android/', 'ios/', '.expo/', 'test-results/', 'playwright-report/']),
  ...expo,
  {
    settings: {'import/resolver': {typescript: {project: './tsconfig.json'}}},
    plugins: {app: {rules: {floors, 'no-cycle': noCycle, 'operations-by-import': operationsByImport}}},
    rules: {
      'app/no-cycle': 'error',
      'import/no-duplicates': 'error',
      'import/namespace': 'off', // the compiler knows better
      'import/no-named-as-default': 'off', // reads every library, for a matter of taste
      eqeqeq: ['error', 'always', {null: 'ignore'}],
      'no-console': 'error',
      'no-restricted-properties': [
        'error',
        {
          object: 'StyleSheet',
          property: 'create',
          message: 'Use createStyles of @/platform/sizes: tablets show it larger.',
        },
      ],
    },
  },
  {
    files: ['**/*.{ts,tsx}'],
    languageOptions: {parserOptions: {projectService: true, tsconfigRootDir: process.cwd()}},
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-unnecessary-type-assertion': 'error',
    },
  },
  {
    files: ['src/**/state.ts'],
    rules: {'@typescript-eslint/no-unnecessary-type-assertion': 'off'}, // it gives a field its type
  },
  {
    files: ['src/**/*.{ts,tsx}'],
    rules: {'app/floors': 'error', 'app/operations-by-import': 'error', ...except()},
  },
  {
    files: ['src/platform/**'],
    rules: except(toolkitPlatform),
  },
  {
    files: ['src/platform/sizes.ts'],
    rules: {'no-restricted-properties': 'off'},
  },
  {
    files: ['src/ui/Text.tsx', 'src/ui/TextInput.tsx'],
    rules: except(toolkitTexts),
  },
  {
    files: ['src/ui/Touchable.tsx'],
    rules: except(toolkitTouchables),
  },
  {
    // A test may bring the whole app.
    files: ['src/**/*.test.{ts,tsx}'],
    rules: {'app/floors': 'off', 'app/operations-by-import': 'off'},
  },
  {
    files: ['server/**', 'scripts/**', 'e2e/**', '*.js', '*.config.ts'],
    languageOptions: {globals: {Buffer: 'readonly'}},
    rules: {'no-console': 'off', 'expo/no-env-var-destructuring': 'off'},
  },
]);
