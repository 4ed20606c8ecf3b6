import {useState} from 'react';

import {logFailure} from '@/core/logger';
import {UserApi} from '@/core/requests/users';
import {resendVerifyLink} from '@/core/requests/verifyLink';
import {getState, operations} from '@/core/runtime';
import {SettingsPage} from '@/ui/SettingsPage';
import {ScreenTitle} from '@/ui/titles';

import type {PageStack} from '../menu';
import {storedProfile} from '../profile';
import {ProfileDetails} from '../ProfileDetails';
import {ProfileForm} from '../ProfileForm';
import {StatusLine, type Status} from '../StatusLine';

const FAILED: Status = {text: 'ERROR Could not update user information.'};

/** Who the user is: shown, and changed in a form that takes the place of the details. */
export function Profile({pageStack}: {pageStack?: PageStack}) {
  const [edit, setEdit] = useState(false);
  const [profile, setProfile] = useState(() => storedProfile(getState()));
  const [status, setStatus] = useState<Status>();

  const leaveForm = () => {
    setProfile(storedProfile(getState()));
    setEdit(false);
  };

  /** Nobody has to wait for the answer: the form can be closed, and sent again, before it comes. */
  const handleSave = async () => {
    const {firstName, lastName, role, org} = profile;
    const {UserId} = getState().user;
    try {
      await UserApi.update(firstName, lastName, role, org).promise;
    } catch (failure) {
      logFailure('Could not update user information', failure);
      return setStatus(FAILED);
    }
    // whoever has signed in meanwhile keeps their own name
    if (getState().user.UserId === UserId) operations().setUserInfo(UserId, firstName, lastName, org, role);
    leaveForm();
    setStatus(undefined);
  };

  const resend = async () =>
    setStatus((await resendVerifyLink()) ? {text: 'Verification email sent', isGood: true} : FAILED);

  return (
    <SettingsPage pageStack={pageStack}>
      <ScreenTitle titleText="Profile" />
      <StatusLine status={status} />
      {edit ? (
        <ProfileForm profile={profile} onChange={setProfile} onSave={handleSave} onCancel={leaveForm} />
      ) : (
        <ProfileDetails profile={profile} onEdit={() => setEdit(true)} onResend={resend} />
      )}
    </SettingsPage>
  );
}
