/*
 * Edits a draft of the profile that the parent holds. Values come in through `profile`, and edits
 * go back through `onChange` as functions of the draft. Comparing the draft with the stored
 * profile decides both which labels get a star and whether there is anything to save. Without a
 * connection the names and the role can't be changed and the save button is off. The return key
 * leads from the first name to the last name and on to the choice of a role; in the organization
 * field it saves.
 */
import {useRef} from 'react';
import {ActivityIndicator} from 'react-native';

import {getState} from '@/core/runtime';
import {Labelled} from '@/ui/Labelled';
import {askForRole, RoleField} from '@/ui/RoleField';
import {TextField} from '@/ui/TextField';
import type {TextInputHandle} from '@/ui/TextInput';
import {Colors} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {FormButtons} from './FormButtons';
import {isOrganizationLocked, storedProfile, type UserProfile} from './profile';

interface ProfileFormProps {
  profile: UserProfile;
  /** An answer of the server is still to come. */
  isSaving: boolean;
  /**
   * Gets a function from the draft before to the draft after, in the manner of a React state
   * setter. The parent must apply it to its latest draft, not to the one it last rendered.
   */
  onChange: (update: (before: UserProfile) => UserProfile) => void;
  onSave: () => unknown;
  onCancel: () => void;
}

/** A star marks what differs from the stored profile. */
export function ProfileForm({profile, isSaving, onChange, onSave, onCancel}: ProfileFormProps) {
  const email = useSelector(({user}) => user.CurrentUser);
  const connected = useSelector(({app}) => Boolean(app.connected));
  // One value decides both the locked look of the organization and whether its field takes input,
  // so the two can't disagree.
  const isLocked = useSelector(isOrganizationLocked);
  const lastNameField = useRef<TextInputHandle>(null);
  // Read anew on each render. Once the store holds the saved values, the next render finds no
  // difference, so the stars go and the save button is disabled.
  const stored = storedProfile(getState());
  // The keys of the stored profile decide what counts as a change: a field that is missing there
  // could get a star but would not enable saving. The cast is needed because `Object.keys` is
  // typed as plain strings.
  const names = Object.keys(stored) as (keyof UserProfile)[];
  // Compares exactly. 'Ann ' with a blank at its end differs from 'Ann' and can be saved; deleting
  // the blank again takes the star away.
  const isChanged = (name: keyof UserProfile) => profile[name] !== stored[name];

  // Replaces one field and copies the others from `before`. The choice of a role comes back after
  // a wait, and spreading the `profile` of the older render would then undo what changed in the
  // meantime.
  const change = (name: keyof UserProfile, text: string) => onChange((before) => ({...before, [name]: text}));
  // The props that the editable text fields share. They are spread first, so a prop written after
  // them in a field would win.
  const field = (name: keyof UserProfile) => ({
    value: profile[name],
    onChangeText: (text: string) => change(name, text),
    autoCorrect: false,
  });
  const label = (text: string, name: keyof UserProfile) => (isChanged(name) ? `${text} *` : text);
  // Reached from the role field and also from the return key of the last name, so it checks the
  // connection itself instead of relying on the disabled role field.
  const chooseRole = async () => {
    const role = connected && (await askForRole(profile.role));
    // Offline `role` is false. That, like an empty result of the question, leaves the draft as it
    // was.
    if (role) change('role', role);
  };

  return (
    <>
      <Labelled label="Email" locked>
        <TextField placeholder="Email" value={email} editable={false} />
      </Labelled>
      <Labelled label={label('First Name', 'firstName')}>
        <TextField
          {...field('firstName')}
          placeholder="First Name"
          editable={connected}
          autoComplete="given-name"
          returnKeyType="next"
          submitBehavior="submit"
          onSubmitEditing={() => lastNameField.current?.focus()}
        />
      </Labelled>
      <Labelled label={label('Last Name', 'lastName')}>
        <TextField
          {...field('lastName')}
          ref={lastNameField}
          placeholder="Last Name"
          editable={connected}
          autoComplete="family-name"
          returnKeyType="next"
          onSubmitEditing={chooseRole}
        />
      </Labelled>
      <Labelled label={label('Role', 'role')}>
        <RoleField role={profile.role} disabled={!connected} onPress={chooseRole} />
      </Labelled>
      <Labelled label={label('Organization', 'org')} locked={isLocked}>
        <TextField
          {...field('org')}
          placeholder="Organization"
          editable={!isLocked}
          autoComplete="organization"
          returnKeyType="go"
          onSubmitEditing={() => void onSave()}
        />
      </Labelled>
      <FormButtons
        text="Save Changes"
        icon={isSaving && <ActivityIndicator color={Colors.white} />}
        disabled={!connected || !names.some(isChanged)}
        onPress={() => void onSave()} // it can be pressed again before the answer comes
        onCancel={onCancel}
      />
    </>
  );
}
