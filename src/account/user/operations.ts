/** The user's operations, as the merged table takes them. */
export * from './setters';
export {setPALSMetadata} from './doses';
export {keepTokenFresh, setUserLoggedIn} from './session';
export * from './login';
export * from './logout';
export * from './unlock';
export * from './loadUserInfo';
export {loadFeatures, loadFeaturesFromAsync} from './features';
export {startQuickCode} from './quickLaunch';
