import type {ReactNode, Ref} from 'react';
import {View, type ScrollView} from 'react-native';

import {navigate} from '@/core/runtime';
import {useKeyboardCrowdsFooter} from '@/platform/keyboard';
import {createStyles} from '@/platform/sizes';
import type {NavigationTarget} from '@/shell/routes';
import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {HeaderBar} from '@/ui/HeaderBar';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Space} from '@/ui/theme';
import {useLowWindow} from '@/ui/useLowWindow';

import {CodeBlueFooter} from './CodeBlueFooter';
import {TotalTimerHeader} from './TotalTimerHeader';
import {WeightDoubt} from './WeightDoubt';

interface CodeScreenProps {
  /** Where no title is in sight. */
  name?: string;
  /** Opens this screen again: the document and the team lead back to it. Without it there are no tabs. */
  page?: NavigationTarget;
  /** Without one there is no way back. */
  backTarget?: NavigationTarget;
  /** What the tab of the code's mode does on a screen beside it. */
  onPressActive?: () => unknown;
  disablePatientInfo?: boolean;
  disableEndCode?: boolean;
  /** In place of the bars of a running code. */
  header?: ReactNode;
  /** Stays in sight under the bars, however far the page is scrolled: the small timers. */
  strip?: ReactNode;
  /**
   * What the team does next, in the reach of the thumb: one or two `CodeActionButton`s. They stay in sight, beside the
   * page when the phone is held sideways.
   */
  actions?: ReactNode;
  /** The page has more on it than a small phone has room for. */
  isFull?: boolean;
  /** The page is one question: its answers stand lowest, where the thumb is. */
  asks?: boolean;
  /** See `Page`. */
  isWide?: boolean;
  scrollRef?: Ref<ScrollView>;
  children?: ReactNode;
}

/**
 * Every screen of a running code stands in one:
 *
 *     <CodeScreen page="RespArrestCB" actions={<LostPulseButton onPress={confirmLostPulse} />}>
 *       <ScreenTitle titleText="Patient Unstable" />
 *     </CodeScreen>
 */
export function CodeScreen({
  name,
  page,
  backTarget,
  onPressActive = stayHere,
  disablePatientInfo,
  disableEndCode,
  header,
  strip,
  actions,
  isFull,
  asks,
  isWide = asks,
  scrollRef,
  children,
}: CodeScreenProps) {
  const isCrowded = useKeyboardCrowdsFooter();
  const isLow = useLowWindow();
  const pages = {lastActivePage: page, lastPage: page};
  return (
    <Page
      name={name}
      ground="#EFF4F7"
      header={
        header ?? (
          <>
            <HeaderBar hideNotificationIcon backTarget={backTarget} />
            <TotalTimerHeader disablePatientInfo={disablePatientInfo} disableEndCode={disableEndCode} />
            <ConnectionBanner hideTokenEpired />
            <WeightDoubt />
          </>
        )
      }
      strip={strip ?? null}
      scrollRef={scrollRef}
      pad={
        actions &&
        !isCrowded && <View style={[ScreenStyles.footer, (isLow || isFull) && styles.low]}>{actions}</View>
      }
      isWide={isWide}
      style={[asks && styles.asks, isFull && styles.low]}
      footer={
        page && (
          <CodeBlueFooter
            onPressActive={onPressActive}
            onPressDocument={() => navigate('DocumentView', pages)}
            onPressShare={() => navigate('Invite', pages)}
          />
        )
      }
    >
      {children}
    </Page>
  );
}

const stayHere = () => undefined;

const styles = createStyles({
  asks: {justifyContent: 'flex-end'},
  low: {gap: Space.s, paddingVertical: Space.s},
});
