const {getDefaultConfig} = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
const resolve = (context, name, platform) => context.resolveRequest(context, name, platform);

/** `SAMPLES=1 npx expo start --web` shows all views of questions on one page in place of the app. */
const root = process.env.SAMPLES ? '@/questiontypes/samples/AppRoot' : '@/shell/AppRoot';

config.resolver.resolveRequest = (context, name, platform) =>
  // error texts of the checking library in 50 languages: nobody sees them, and they are an eighth of the app
  name.endsWith('/locales/index.js') && /[\\/]zod[\\/]/.test(context.originModulePath)
    ? {type: 'empty'}
    : resolve(context, name === '@/shell/AppRoot' ? root : name, platform);

/** A file runs when something of it is first used, so the app starts without waiting for a hundred screens. */
config.transformer.getTransformOptions = async () => ({transform: {inlineRequires: true}});

module.exports = config;
