/*
 * Shows the welcome cards with a Login button below them and opens WelcomeLogin on demand. The
 * open state lives here: the button sets it, and the login's onClose takes it back.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {Button} from '@/ui/Button';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {useOpened} from '@/ui/useOpened';

import {WelcomeCards} from './WelcomeCards';
import {WelcomeLogin} from './WelcomeLogin';

interface NewWelcomeProps {
  email?: string;
  statusMessage?: string;
}

/** The first screen on a new phone: what the app does, and under it the way in. */
export function NewWelcome(inputs: NewWelcomeProps) {
  const [open, setOpen] = useState(false);
  // Decides whether WelcomeLogin is mounted, while open decides whether it is visible.
  const wasOpen = useOpened(open);
  return (
    <Page
      strip={null}
      scrolls={false}
      footer={
        <View style={ScreenStyles.footer}>
          <Button text="Login" onPress={() => setOpen(true)} />
        </View>
      }
      plain
    >
      <WelcomeCards />
      {wasOpen && <WelcomeLogin {...inputs} visible={open} onClose={() => setOpen(false)} />}
    </Page>
  );
}
