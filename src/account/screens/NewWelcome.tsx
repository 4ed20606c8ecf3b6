import {useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {Button} from '@/ui/Button';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';

import {WelcomeCards} from './WelcomeCards';
import {WelcomeLogin} from './WelcomeLogin';

interface NewWelcomeProps {
  email?: string;
  statusMessage?: string;
}

/** The first screen on a new phone: what the app does, and under it the way in. */
export function NewWelcome(inputs: NewWelcomeProps) {
  const [open, setOpen] = useState(false);
  return (
    <View style={styles.screen}>
      <Page
        strip={null}
        scrolls={false}
        footer={
          <View style={ScreenStyles.footer} aria-hidden={open}>
            <Button text="Login" onPress={() => setOpen(true)} />
          </View>
        }
        plain
      >
        <WelcomeCards />
      </Page>
      <WelcomeLogin {...inputs} visible={open} onClose={() => setOpen(false)} />
    </View>
  );
}

const styles = StyleSheet.create({screen: {flex: 1}});
