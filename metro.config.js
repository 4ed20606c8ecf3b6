const {getDefaultConfig} = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
const resolve = (context, name, platform) => context.resolveRequest(context, name, platform);

/** The error texts of the checking library in 50 languages: nobody sees them, and they are an eighth of the app. */
config.resolver.resolveRequest = (context, name, platform) =>
  name.endsWith('/locales/index.js') && /[\\/]zod[\\/]/.test(context.originModulePath)
    ? {type: 'empty'}
    : resolve(context, name, platform);

/** A file runs when something of it is first used, so the app starts without waiting for a hundred screens. */
config.transformer.getTransformOptions = async () => ({transform: {inlineRequires: true}});

module.exports = config;
