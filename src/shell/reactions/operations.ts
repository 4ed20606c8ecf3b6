/** What arrives from outside, as the merged table takes it. */
export {followOwner, messageHandler} from './live';
export {handleNotification} from './push';
