/*
 * Collects the details of a new user, registers the account and hands over to the first sign-in.
 * One form object holds all the typed values, and the fields are wired to it by name. The
 * keyboard's next key leads from field to field, with the choice of a role in the middle, and ends
 * in the registration. A failure comes back to the top of this screen as a fault, while success
 * goes on to a message page whose button waits for the sign-in.
 */
import {useRef, useState} from 'react';
import type {ScrollView} from 'react-native';

import {startNewAccount} from '@/account/user/register';
import {logFailure} from '@/core/logger';
import {UserApi} from '@/core/requests/users';
import {dispatch, navigate} from '@/core/runtime';
import {hideKeyboard} from '@/platform/keyboard';
import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {HeaderBar} from '@/ui/HeaderBar';
import {askForRole, RoleField} from '@/ui/RoleField';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import type {TextInputHandle} from '@/ui/TextInput';
import {Colors, Space, Type} from '@/ui/theme';
import {ScreenTitle} from '@/ui/titles';
import {useVisit, type Visit} from '@/ui/useVisit';

import {registrationFault, verifyDate, type RegistrationFault} from '../registration';
import {EmailField, PasswordField} from './fields';
import {PasswordRule} from './PasswordRule';
import {SignInFrame} from './SignInFrame';
import {SignInStatus} from './SignInStatus';

/**
 * The keys are the form: they name what field() can write and what has to be filled in before
 * registering. A key added here without a field on the screen would keep REGISTER disabled for
 * good.
 */
const EMPTY = {firstName: '', lastName: '', role: '', organization: '', password: '', confirmPassword: ''};

/** Who the new user is. `email` has passed the server's check. */
export function CompleteRegistration({email}: {email: string}) {
  const [form, setForm] = useState(EMPTY);
  const [fault, setFault] = useState<RegistrationFault>({text: ''});
  const [busy, setBusy] = useState(false);
  const {whileShown} = useVisit();
  const scroll = useRef<ScrollView>(null);
  const lastName = useRef<TextInputHandle>(null);
  const organization = useRef<TextInputHandle>(null);
  const password = useRef<TextInputHandle>(null);
  const confirmPassword = useRef<TextInputHandle>(null);

  // Filled in means not empty, so a single space counts.
  const formComplete = Object.values(form).every(Boolean);
  const field = (name: keyof typeof EMPTY) => ({
    value: form[name],
    // Builds on the latest form instead of the one this render saw, so two changes in quick
    // succession, or one that comes after a wait, don't undo each other.
    onChange: (text: string) => setForm((now) => ({...now, [name]: text})),
  });
  // Renames onChange to onChangeText for TextField and adds what the plain text fields share. With
  // 'submit' the field keeps its focus on the next key, and onSubmitEditing then moves it on.
  const textField = (name: keyof typeof EMPTY) => {
    const {value, onChange} = field(name);
    return {
      value,
      onChangeText: onChange,
      left: <Mark>*</Mark>,
      returnKeyType: 'next',
      submitBehavior: 'submit',
    } as const;
  };

  // Stands between last name and organization in the keyboard's path, and is also what a press on
  // the role field runs. An empty answer leaves the earlier role and moves no focus.
  const selectRole = async () => {
    hideKeyboard();
    const role = await askForRole(form.role);
    if (!role) return;
    field('role').onChange(role);
    organization.current?.focus();
  };

  // Every failed attempt ends here. It frees the button for another try and scrolls up, because
  // the fault is shown above the fields and REGISTER stands below them.
  const fail = (why: RegistrationFault) => {
    setFault(why);
    setBusy(false);
    scroll.current?.scrollTo({y: 0});
  };
  const handleRegister = async () => {
    // The last password field submits straight from the keyboard, past the button's own disabled
    // state, so both conditions are checked again here. Without the busy check a second submit
    // could register twice.
    if (!formComplete || busy) return;
    hideKeyboard();
    setFault({text: ''});
    // Compared on the phone before anything is sent. The old fault is cleared first, so a second
    // mismatch doesn't leave, say, the link to the login from an earlier attempt.
    if (form.password !== form.confirmPassword) return fail({text: 'ERROR Passwords do not match'});
    setBusy(true);
    try {
      const {firstName, lastName: last, role, organization: org, password: chosen} = form;
      const result = await whileShown(UserApi.register(firstName, last, email, role, org, chosen).promise);
      // A refusal by the server arrives as a result that isn't ok. Throwing it sends it the same
      // way as a rejected promise, so logging and the fault's text are handled in one place.
      if (!result.ok) throw result;
    } catch (failure) {
      logFailure('Could not complete new user registration', failure);
      return fail(registrationFault(failure));
    }
    // Stands after the try, so that an error while starting the account isn't shown as a failed
    // registration: by now the server has accepted the user. Busy stays true, which keeps this
    // form from being sent again.
    welcome(email, dispatch(startNewAccount({...form, email})));
  };

  return (
    <SignInFrame
      withoutLogo
      scrollRef={scroll}
      header={
        <HeaderBar showLogo backTarget={() => navigate('StartRegistration', {email})} hideNotificationIcon />
      }
      status={
        <>
          <ScreenTitle titleText="Complete registration" />
          <SignInStatus text={fault.text} offline={fault.text}>
            {fault.hasAccount && (
              <Button kind="link" text="Go to Login" onPress={() => navigate('NewLogin', {email})} />
            )}
          </SignInStatus>
        </>
      }
    >
      <EmailField value={email} left={<Mark>*</Mark>} />
      <TextField
        {...textField('firstName')}
        placeholder="First Name"
        autoComplete="given-name"
        onSubmitEditing={() => lastName.current?.focus()}
      />
      <TextField
        {...textField('lastName')}
        ref={lastName}
        placeholder="Last Name"
        autoComplete="family-name"
        onSubmitEditing={selectRole}
      />
      <RoleField role={form.role} onPress={selectRole} left={<Mark>*</Mark>} />
      <TextField
        {...textField('organization')}
        ref={organization}
        placeholder="Organization"
        autoComplete="organization"
        onSubmitEditing={() => password.current?.focus()}
      />
      <PasswordField
        {...field('password')}
        isNew
        ref={password}
        left={<Mark />}
        returnKey="next"
        onSubmit={() => confirmPassword.current?.focus()}
      />
      <PasswordField
        {...field('confirmPassword')}
        isNew
        ref={confirmPassword}
        placeholder="Confirm Password"
        left={<Mark />}
        onSubmit={handleRegister}
      />
      <PasswordRule />
      <Button text="REGISTER" busy={busy} disabled={!formComplete} onPress={handleRegister} />
    </SignInFrame>
  );
}

/** Tells of the mail that confirms the account, while the first sign-in goes on. */
function welcome(email: string, signedIn: () => Promise<boolean>): void {
  navigate('ImportantMessageView', {
    headerTitle: 'Verify Account',
    title: 'Verification Incomplete',
    verifyDate: verifyDate(new Date()),
    // The visit is that of the message page, which passes its own in, and not that of the form
    // left behind. Nothing asks for the outcome before Continue is pressed: true leads to the
    // choice of PIN or biometrics, false to the login with the e-mail filled in.
    onContinue: async ({whileShown}: Visit) => {
      if (await whileShown(signedIn())) navigate('SetAuthentication', {showBackArrow: false});
      else navigate('NewLogin', {email});
    },
  });
}

/** In front of what the hospital has to know. Fields without a star keep its place free. */
const Mark = ({children}: {children?: string}) => <Text style={styles.mark}>{children}</Text>;

const styles = createStyles({
  mark: {
    ...Type.heading,
    width: Space.l,
    marginLeft: Space.s,
    marginRight: -Space.s,
    alignSelf: 'center',
    color: Colors.lightBlueBackground,
  },
});
