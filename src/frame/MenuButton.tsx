/*
 * Shows a button that opens the document menu in a side panel, a grey icon that can't be pressed,
 * or nothing. menuOf picks one of the three from the store, while the open panel is local state.
 * DocumentMenu is handed close, so it can shut the panel from within.
 */
import {useState} from 'react';
import {useWindowDimensions, View} from 'react-native';

import {codeHere} from '@/core/codeHere';
import type {StoreState} from '@/core/store';
import {createStyles} from '@/platform/sizes';
import {DisabledHamburgerIcon, HamburgerIcon} from '@/ui/icons/SvgIcons';
import {SidePanel} from '@/ui/SidePanel';
import {Colors, Metrics} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {DocumentMenu, hasMenu} from './DocumentMenu';

/** A running code has no menu: it is for the document of one that is over, or that others lead. */
function menuOf(state: StoreState): 'open' | 'greyed' | undefined {
  const here = codeHere(state);
  // Without a login hasMenu isn't asked: somebody who watches a code sees the grey icon, others
  // see nothing.
  if (!state.user.UserLoggedIn) return here === 'watching' ? 'greyed' : undefined;
  return here !== 'leading' && hasMenu(state) ? 'open' : undefined;
}

export function MenuButton() {
  const menu = useSelector(menuOf);
  const [isOpen, setOpen] = useState(false);
  const {width} = useWindowDimensions();
  if (!menu) return null;
  if (menu === 'greyed') {
    return (
      <View style={styles.button}>
        <DisabledHamburgerIcon />
      </View>
    );
  }
  const close = () => setOpen(false);
  // The panel takes half of a window wider than 700, otherwise about three quarters: 800 gives
  // 400, 390 gives 300.
  return (
    <>
      <Touchable
        aria-label="Document Menu"
        aria-expanded={isOpen}
        testID="DocumentMenuButton"
        onPress={() => setOpen(true)}
        style={styles.button}
      >
        <HamburgerIcon />
      </Touchable>
      <SidePanel
        title="Document Menu"
        isOpen={isOpen}
        onClose={close}
        style={[styles.panel, {width: width > 700 ? width / 2 : width / 1.3}]}
      >
        <DocumentMenu onClose={close} />
      </SidePanel>
    </>
  );
}

const styles = createStyles({
  button: {
    width: Metrics.touchTarget,
    height: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
  },
  panel: {top: 43, bottom: 20, backgroundColor: Colors.white},
});
