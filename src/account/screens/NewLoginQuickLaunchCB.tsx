/*
 * Signs a user in from within a code and then leads on to the page that needed the account. The
 * hospital's page and the password form share one useSignIn result, so busy state and status are
 * common to both. A successful sign-in passes through accept, which stores the login and then
 * moves on through goOn, while the PIN route comes back through reopen. Whether the code is over
 * decides if the PIN offer and the RRT code button appear.
 */
import {useEffect, useRef, useState} from 'react';
import type {ScrollView} from 'react-native';

import {login} from '@/account/user/login';
import {setEmrConnection} from '@/account/user/setters';
import {codeHere} from '@/core/codeHere';
import {dispatch, getState, navigate} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {CodeBlueMiniTimerStrip} from '@/frame/CodeBlueMiniTimerStrip';
import {CodeBlueModes} from '@/scenariomodel/keys';
import {eventHere} from '@/scenariomodel/outbox/rules';
import {loadScenario} from '@/scenariomodel/scenario/load';
import type {NavigationTarget} from '@/shell/routes';
import {Button} from '@/ui/Button';
import {NavigationHeader} from '@/ui/NavigationHeader';
import type {TextInputHandle} from '@/ui/TextInput';
import {ScreenTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {savedEmail} from '../savedSignIns';
import {withoutHints} from '../signInErrors';
import {EmailField, PasswordField} from './fields';
import {HospitalSignIn} from './HospitalSignIn';
import {PinOffer} from './PinOffer';
import {RRTCodeButton} from './RRTCodeButton';
import {SignInActions} from './SignInActions';
import {SignInFrame} from './SignInFrame';
import {LOGIN_ERROR, SignInStatus} from './SignInStatus';
import {SignOnPageLink} from './SignOnPageLink';
import {useSignIn} from './useSignIn';

interface NewLoginQuickLaunchCBProps {
  /**
   * Serves as the target of the back button, and goes along to goToPage as that page's own
   * lastPage.
   */
  lastPage: NavigationTarget;
  goToPage: NavigationTarget;
  /**
   * Comes before the saved address; an empty one falls through to it, because the choice is made
   * with ||.
   */
  email?: string;
}

/**
 * Within a code that was started before sign-in: what comes next needs an account. The code goes on meanwhile. Once it is
 * over, the team's next patient comes first, and a PIN is enough.
 */
export function NewLoginQuickLaunchCB({lastPage, goToPage, email: given}: NewLoginQuickLaunchCBProps) {
  // Compared with true, so an unset flag counts as no and leads to the password form.
  const onPage = useSelector((state) => state.app.ssoLogin) === true;
  const isInCompressions = useSelector(
    (state) => ScenarioSelectors.getCbMode(state) === CodeBlueModes.MODE_CB,
  );
  const localId = useSelector(ScenarioSelectors.getScenarioId);
  const isOver = useSelector((state) => codeHere(state) === 'over');
  const [email, setEmail] = useState(() => given || savedEmail(getState().app));
  const [password, setPassword] = useState('');
  // Set by both ways to the password on the hospital's side, and taken back when SignOnPageLink
  // reports a find, so the user can go back and forth.
  const [wantsPassword, setWantsPassword] = useState(false);
  const passwordField = useRef<TextInputHandle>(null);
  const scroll = useRef<ScrollView>(null);

  const goOn = () => navigate(goToPage, {lastPage});
  /** On the way to the PIN the code was closed. Its document leads to all that is still to be entered. */
  const reopen = () => {
    // Looked up at the moment of return, not at render, because the event may have changed while
    // the PIN was entered. If none is found for this id, the list of events is the fallback.
    const code = eventHere(getState(), localId);
    if (code) dispatch(loadScenario(code));
    else navigate('EventsMain');
  };
  const signingIn = useSignIn({
    accept: (result, user, isShown) => {
      // the field may hold the last user's address, while the hospital's page has signed in somebody else
      const signedIn = ('pageCode' in user && result.data?.email) || user.email;
      // With address A in the field and B in the data of a page sign-in, B is logged in; a
      // password sign-in keeps user.email whatever the data holds.
      dispatch(setEmrConnection(true));
      dispatch(login(signedIn, result, {stayHere: true, insideCode: true}));
      // The login is stored even when the user has left this screen before the answer came. Just
      // the move to the next page is held back, so nobody is pulled away from where they are.
      if (isShown) goOn();
    },
  });
  const {busy, status, signIn} = signingIn;
  const submit = () => signIn({email, password});

  const askForPassword = () => setWantsPassword(true);

  useEffect(() => {
    // The status stands above the fields, so a user who has scrolled down to the button could miss
    // it. Clearing the text doesn't scroll.
    if (status) scroll.current?.scrollTo({y: 0});
  }, [status]);

  return (
    <SignInFrame
      withoutLogo
      header={
        <>
          <NavigationHeader backButtonCallback={lastPage} />
          {isInCompressions && <CodeBlueMiniTimerStrip />}
        </>
      }
      status={
        <>
          <ScreenTitle titleText="Log in to continue" />
          <SignInStatus
            text={withoutHints(status)}
            offline={isOver ? <PinOffer goOn={reopen} /> : LOGIN_ERROR}
          >
            {isOver && <PinOffer goOn={reopen} />}
          </SignInStatus>
        </>
      }
      scrollRef={scroll}
    >
      {onPage && email && !wantsPassword ? (
        <>
          <HospitalSignIn email={email} signingIn={signingIn} onPassword={askForPassword} />
          <Button kind="link" text="Login with password" onPress={askForPassword} />
          {isOver && <RRTCodeButton alone />}
        </>
      ) : (
        <>
          <EmailField value={email} onChange={setEmail} onSubmit={() => passwordField.current?.focus()} />
          <PasswordField
            ref={passwordField}
            value={password}
            onChange={setPassword}
            onSubmit={submit}
            returnKey="done"
          />
          <SignInActions text="LOGIN" busy={busy} onPress={submit}>
            {isOver && <RRTCodeButton />}
          </SignInActions>
          <SignOnPageLink email={email} signingIn={signingIn} onFound={() => setWantsPassword(false)} />
        </>
      )}
    </SignInFrame>
  );
}
