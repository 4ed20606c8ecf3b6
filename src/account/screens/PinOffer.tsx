/*
 * Offers the way to the PIN screen if the phone has a known user, a stored PIN and no refused
 * token; otherwise it shows at most the notice about the missing connection. The PIN is looked up
 * once after mounting, while the other conditions follow the store.
 */
import {useEffect, useState} from 'react';

import {navigate} from '@/core/runtime';
import {storeGet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {Button} from '@/ui/Button';
import {StatusText} from '@/ui/StatusText';
import {useSelector} from '@/ui/useSelector';

import {CANNOT_CONNECT, LOGIN_ERROR} from './SignInStatus';

/** Who has a PIN on this phone gets back to it, unless the server takes that sign-in no more. */
export function PinOffer({goOn}: {goOn?: () => void}) {
  const user = useSelector(({app}) => app.previousUser);
  const isOffline = useSelector(({app}) => app.connected === false);
  const isKnown = useSelector(({app}) => !app.firstLaunch && app.previousUser !== '');
  // Having no token is not a refusal; one must be present and marked as not valid.
  const isRefused = useSelector(({app}) => app.token !== '' && !app.tokenValid);
  const [hasPin, setHasPin] = useState(false);
  // Until the read ends, and also when it fails, hasPin stays false and the link stays hidden.
  useEffect(() => {
    storeGet(StorageKeys.USER_PIN).then(
      (stored) => setHasPin(stored !== null),
      () => undefined,
    );
  }, []);

  if (!isKnown || !hasPin || isRefused) return isOffline && <StatusText>{CANNOT_CONNECT}</StatusText>;
  return (
    <>
      {isOffline && <StatusText>{`${LOGIN_ERROR}  If you're ${user} `}</StatusText>}
      <Button kind="link" text="use pin to login" onPress={() => navigate('NewPinLogin', {goOn})} />
    </>
  );
}
