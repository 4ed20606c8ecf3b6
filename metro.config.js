const {getDefaultConfig} = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
const resolve = (context, name, platform) => context.resolveRequest(context, name, platform);

/** `SAMPLES=1 npx expo start --web` shows all views of questions on one page in place of the app. */
const root = process.env.SAMPLES ? '@/questiontypes/samples/AppRoot' : '@/shell/AppRoot';

/**
 * Parts of the checking library that are only handed on, never called: error texts in 50 languages, schemas as JSON
 * and as source text. The bundler would keep them all.
 */
const UNUSED_CHECKING = /\/(locales\/index|compile|(to-)?json-schema(-\w+)?)\.js$/;

config.resolver.resolveRequest = (context, name, platform) =>
  UNUSED_CHECKING.test(name) && /[\\/]zod[\\/]/.test(context.originModulePath)
    ? {type: 'empty'}
    : resolve(context, name === '@/shell/AppRoot' ? root : name, platform);

/** A file runs when something of it is first used, so the app starts without waiting for a hundred screens. */
config.transformer.getTransformOptions = async () => ({transform: {inlineRequires: true}});

/** A browser reads several files at the same time, so the app's script comes in parts of equal length. */
const PARTS = 4;
const serialize = config.serializer.customSerializer;

config.serializer.customSerializer = async (...build) => {
  const built = await serialize(...build);
  const [script, map] = built.artifacts ?? [];
  return script?.filename.includes('/web/') && !map ? {...built, artifacts: partsOf(script)} : built;
};

function partsOf(script) {
  const {source, filename} = script;
  const startOf = (part) => source.lastIndexOf('\n__d(', (source.length * part) / PARTS); // between two modules
  const starts = Array.from({length: PARTS}, (_, part) => (part ? startOf(part) : 0));
  return starts.map((start, part) => ({
    ...script,
    filename: filename.replace(/js$/, `${part}.js`),
    source: source.slice(start, starts[part + 1]),
  }));
}

/** The settings are written into the built files, so a build with other settings can't use those of the last one. */
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify([config.cacheVersion, ...settings.sort()]);

module.exports = config;
