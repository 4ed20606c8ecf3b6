/*
 * Lists the people saved on the phone, lets the user tick some and removes them after a second
 * question. The list itself is in the store, while the ticks are kept here as places in it, so
 * they only mean something as long as the list doesn't change. The way back carries an e-mail for
 * the login field, which a removal can empty.
 */
import {useState} from 'react';

import {setQuickLogins} from '@/core/app/setters';
import {dispatch, navigate} from '@/core/runtime';
import {Button} from '@/ui/Button';
import {ModalPage} from '@/ui/ModalPage';
import {ModuleHeader} from '@/ui/ModuleHeader';
import {TickRow} from '@/ui/TickRow';
import {Colors} from '@/ui/theme';
import {ScreenTitle, SubTitleText} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {emailOf, labelOf} from '../savedSignIns';
import {SignInFrame} from './SignInFrame';

/**
 * Makes the phone forget people who have signed in on it. `loginEmail` is what stood in the e-mail field of the screen
 * before.
 */
export function ManageUsers({loginEmail = ''}: {loginEmail?: string}) {
  const quickLogins = useSelector((state) => state.app.quickLogins);
  /** Places in the list. */
  const [ticked, setTicked] = useState<readonly number[]>([]);
  const [modalVisible, setModalVisible] = useState(false);
  const [finalEmail, setFinalEmail] = useState(loginEmail);

  // Places tell entries apart where labels or e-mails could be equal. A second press takes the
  // tick away: with [0, 2] ticked, pressing 2 leaves [0] and pressing 1 gives [0, 2, 1].
  const selectUser = (place: number) =>
    setTicked(ticked.includes(place) ? ticked.filter((other) => other !== place) : [...ticked, place]);
  const removeUsers = () => {
    if (quickLogins.some((entry) => emailOf(entry) === loginEmail)) setFinalEmail('');
    dispatch(setQuickLogins(quickLogins.filter((_, place) => !ticked.includes(place))));
    setModalVisible(false);
    // The places move up once people are gone. With place 0 ticked in a list of two, the second
    // person moves to place 0 and would stand there ticked if this weren't reset.
    setTicked([]);
  };

  // Built once and used twice, on the page and, filtered to the ticked ones, in the dialog. The
  // rows work there as well: a press unticks the person, who then drops out of the dialog and
  // stays on the phone.
  const rows = quickLogins.map((entry, place) => (
    <TickRow
      key={place}
      text={labelOf(entry)}
      ticked={ticked.includes(place)}
      onPress={() => selectUser(place)}
    />
  ));
  return (
    <SignInFrame
      withoutLogo
      header={
        <ModuleHeader
          moduleText="Manage Users"
          backTarget={() => navigate('NewLogin', {email: finalEmail})}
        />
      }
    >
      <ScreenTitle titleText="Remove Users" />
      {rows}
      <Button
        kind="danger"
        text="Remove Users"
        disabled={ticked.length === 0}
        onPress={() => setModalVisible(true)}
      />
      <ModalPage
        visible={modalVisible}
        title="Remove Users"
        onClose={() => setModalVisible(false)}
        buttons={[
          {text: 'CANCEL', onPress: () => setModalVisible(false), color: Colors.redBackground},
          {text: 'REMOVE USERS', onPress: removeUsers, color: Colors.blueBase},
        ]}
      >
        <SubTitleText text="You are about to forget the following users from this device:" />
        {rows.filter((_, place) => ticked.includes(place))}
        <SubTitleText text="Are you sure you want to forget these users?" />
      </ModalPage>
    </SignInFrame>
  );
}
