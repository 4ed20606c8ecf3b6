import {eachSecond} from './eachSecond';
import {getState} from './runtime';

/** Without a network or a session an answer may take hours. */
export function canAskServer(): boolean {
  const {connected, tokenExpired} = getState().app;
  return connected && !tokenExpired;
}

/**
 * For what somebody looks at a loading screen for. Gives 'none' once the server can't be asked any more, or has taken
 * too long.
 */
export function answerInTime<Answer>(answer: Promise<Answer>, seconds: number): Promise<Answer | 'none'> {
  const end = Date.now() + 1000 * seconds;
  return new Promise((resolve, reject) => {
    const stop = eachSecond((now) => {
      if (canAskServer() && now.getTime() < end) return;
      stop();
      resolve('none');
    });
    answer.then(resolve, reject).finally(stop);
  });
}
