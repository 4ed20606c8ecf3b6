import {useEffect, useState} from 'react';

import {navigate} from '@/core/runtime';
import {storeGet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {Button} from '@/ui/Button';
import {StatusText} from '@/ui/StatusText';
import {useSelector} from '@/ui/useSelector';

import {CANNOT_CONNECT, LOGIN_ERROR} from './SignInStatus';

/** While the server can't be reached: who has a PIN on this phone gets in with that. */
export function PinOffer() {
  const user = useSelector((state) => state.app.previousUser);
  const firstLaunch = useSelector((state) => state.app.firstLaunch);
  const [hasPin, setHasPin] = useState(false);
  useEffect(() => {
    storeGet(StorageKeys.USER_PIN).then(
      (stored) => setHasPin(stored !== null),
      () => undefined,
    );
  }, []);

  if (firstLaunch || !user || !hasPin) return <StatusText>{CANNOT_CONNECT}</StatusText>;
  return (
    <>
      <StatusText>{`${LOGIN_ERROR}  If you're ${user} `}</StatusText>
      <Button kind="link" text="use pin to login" onPress={() => navigate('NewPinLogin')} />
    </>
  );
}
