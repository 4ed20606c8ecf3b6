/*
 * Shows the user's stored details and swaps them for a form while they are being edited. The form
 * works on a copy of the stored profile; saving sends that copy to the server and writes it to the
 * store only after the server has taken it. Closing the form, by cancelling or after a successful
 * save, reads the copy from the store anew.
 */
import {useState} from 'react';

import {logFailure} from '@/core/logger';
import {changeFault} from '@/core/requests/changeFault';
import {UserApi} from '@/core/requests/users';
import {resendVerifyLink} from '@/core/requests/verifyLink';
import {getState, operations} from '@/core/runtime';

import {FormPage} from '../FormPage';
import type {PageStack} from '../menu';
import {storedProfile} from '../profile';
import {ProfileDetails} from '../ProfileDetails';
import {ProfileForm} from '../ProfileForm';
import type {Status} from '../StatusLine';

const FAILED: Status = {text: 'ERROR Could not update user information.'};

/** Who the user is: shown, and changed in a form that takes the place of the details. */
export function Profile({pageStack}: {pageStack?: PageStack}) {
  const [edit, setEdit] = useState(false);
  // A copy taken once at the first render. It doesn't follow the store; leaveForm renews it.
  const [profile, setProfile] = useState(() => storedProfile(getState()));
  const [status, setStatus] = useState<Status>();
  // Counts instead of flagging, because a form can be sent again before the first answer. With two
  // requests out it goes 2, 1, 0, and isSaving ends only with the last.
  const [unanswered, setUnanswered] = useState(0);

  // Drops what was typed and isn't stored. After a save it must run later than setUserInfo, or the
  // old details would come back.
  const leaveForm = () => {
    setProfile(storedProfile(getState()));
    setEdit(false);
  };

  /** Nobody has to wait for the answer: the form can be closed, and sent again, before it comes. */
  const handleSave = async () => {
    const {firstName, lastName, role, org} = profile;
    // Taken before the wait, to tell afterwards whether the same user is still signed in.
    const {UserId} = getState().user;
    setUnanswered((count) => count + 1);
    try {
      await UserApi.update(firstName, lastName, role, org).promise;
    } catch (failure) {
      logFailure('Could not update user information', failure);
      return setStatus({text: changeFault(failure, 'profile', FAILED.text)});
    } finally {
      // Runs after a failure too, although the catch block returns, so the count can't stay too
      // high.
      setUnanswered((count) => count - 1);
    }
    // whoever has signed in meanwhile keeps their own name
    if (getState().user.UserId === UserId) operations().setUserInfo(UserId, firstName, lastName, org, role);
    leaveForm();
    setStatus(undefined);
  };

  const resend = async () =>
    setStatus((await resendVerifyLink()) ? {text: 'Verification email sent', isGood: true} : FAILED);

  return (
    <FormPage title="Profile" status={status} pageStack={pageStack}>
      {edit ? (
        <ProfileForm
          profile={profile}
          isSaving={unanswered > 0}
          onChange={setProfile}
          onSave={handleSave}
          onCancel={leaveForm}
        />
      ) : (
        <ProfileDetails profile={profile} onEdit={() => setEdit(true)} onResend={resend} />
      )}
    </FormPage>
  );
}
