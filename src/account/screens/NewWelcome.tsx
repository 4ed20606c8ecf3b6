import {useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {Button} from '@/ui/Button';
import {Colors} from '@/ui/theme';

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
    <View style={styles.page}>
      <WelcomeCards />
      <View style={styles.bar} aria-hidden={open}>
        <Button text="Login" onPress={() => setOpen(true)} />
      </View>
      <WelcomeLogin {...inputs} visible={open} onClose={() => setOpen(false)} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: Colors.background},
  bar: {width: '100%', maxWidth: 500, alignSelf: 'center', padding: 20},
});
