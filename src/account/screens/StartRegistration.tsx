/*
 * Asks the server whether an address may register and, if so, carries it on to
 * CompleteRegistration. A fault found in the answer and a failed request both end as a text under
 * the field. The busy flag spans the request and holds back a second one. The status line also
 * takes what the help request reports.
 */
import {useState} from 'react';

import {logFailure} from '@/core/logger';
import {canReopen} from '@/core/navigation';
import {UserApi} from '@/core/requests/users';
import {navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import type {RouteKey} from '@/shell/routes';
import {Button} from '@/ui/Button';
import {HeaderBar} from '@/ui/HeaderBar';
import {asTitle} from '@/ui/headings';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';
import {useVisit} from '@/ui/useVisit';

import {COULD_NOT_CHECK, emailFault} from '../registration';
import {EmailField} from './fields';
import {SignInFooter} from './SignInFooter';
import {SignInFrame} from './SignInFrame';
import {SignInStatus} from './SignInStatus';

/** Whether somebody may register under an e-mail address: it has to be one of a known hospital. */
export function StartRegistration({email: given = ''}: {email?: string}) {
  const [email, setEmail] = useState(given);
  const [status, setStatus] = useState('');
  const [busy, setBusy] = useState(false);
  const {whileShown} = useVisit();

  // who has come straight from the first screen goes back there
  const [first, ...others] = useSelector((state) => state.app.navArray) as RouteKey[];
  // With [A, B] in navArray there is one other route, so the way back is A, provided it can be
  // reopened. With [A] alone or [A, B, C] it is NewLogin. The length test comes first and ensures
  // that first exists, which the "!" relies on.
  const back = others.length === 1 && canReopen(first!) ? first : 'NewLogin';

  const handleSubmit = async () => {
    // The keyboard's go key calls this as well and doesn't pass through the button's disabled
    // state, so an empty field and a running check are turned away here.
    if (email === '' || busy) return;
    setBusy(true);
    try {
      // emailFault turns the server's answer into a text, or into something falsy when the address
      // will do.
      const fault = emailFault(await whileShown(UserApi.checkEmail(email).promise));
      if (!fault) return navigate('CompleteRegistration', {email});
      setStatus(fault);
    } catch (failure) {
      logFailure('Could not check the email', failure);
      setStatus(COULD_NOT_CHECK);
    }
    // Reached after a fault and after a caught failure, so that the address can be corrected and
    // sent again. A good address has already returned above.
    setBusy(false);
  };

  return (
    <SignInFrame
      withoutLogo
      header={<HeaderBar showLogo backTarget={back} hideNotificationIcon />}
      links={<SignInFooter email={email} onHelp={setStatus} backTo="StartRegistration" />}
    >
      <Text {...asTitle} style={styles.title}>
        Please enter your <Text style={styles.bold}>work</Text> email address.
      </Text>
      <EmailField
        autoFocus
        placeholder="name@hospital.example"
        value={email}
        onChange={setEmail}
        returnKey="go"
        onSubmit={handleSubmit}
      />
      <SignInStatus text={status} offline={status} lines={3} />
      <Button text="SUBMIT" busy={busy} disabled={email === ''} onPress={handleSubmit} />
      <Button kind="link" text="I already have an account" onPress={() => navigate(back)} />
    </SignInFrame>
  );
}

const styles = createStyles({
  title: {...Type.heading, fontWeight: '400', color: Colors.mediumGrey},
  bold: {fontWeight: '700'},
});
