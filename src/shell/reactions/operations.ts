/** The operations for messages from outside, for the merged table. */
export {followOwner, messageHandler} from './live';
export {handleNotification} from './push';
