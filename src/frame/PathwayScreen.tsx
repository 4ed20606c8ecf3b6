import type {ReactNode, Ref} from 'react';
import {View, type ScrollView} from 'react-native';

import {getReadOnly} from '@/core/owner';
import {CareScenarioIds} from '@/scenariomodel/constants';
import type {NavigationTarget} from '@/shell/routes';
import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {ModalTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {PathwayTabs, ViewerTabs, type EventTab} from './EventTabs';
import {PathwayPatientBar} from './PathwayPatientBar';
import {ArchivedPatient} from './ScenarioHeader';
import {StrokeHeader} from './StrokeHeader';

interface PathwayScreenProps {
  backTarget: NavigationTarget;
  title?: string;
  /** Where no title is in sight. */
  name?: string;
  /** The tab that the screen belongs to; null leaves the tabs out. */
  tab?: EventTab | null;
  /** What comes next, in the reach of the thumb: "Continue". It stays in sight. */
  actions?: ReactNode;
  scrollRef?: Ref<ScrollView>;
  children?: ReactNode;
}

/**
 * Every screen of sepsis, stroke and heart attack stands in one. The bars follow from the open event:
 *
 *     <PathwayScreen
 *       title="Is this a stroke?"
 *       backTarget="StrokeSteps"
 *       actions={<FullButton text="Continue" onPress={() => navigate('StrokeSteps')} />}
 *     >
 */
export function PathwayScreen({
  backTarget,
  title,
  name,
  tab = 'steps',
  actions,
  scrollRef,
  children,
}: PathwayScreenProps) {
  const isWatched = useSelector(getReadOnly);
  const isArchived = useSelector((state) => state.scenario.status !== 'active');
  const isHeartAttack = useSelector((state) => state.scenario.typeId === CareScenarioIds.HEARTATTACKID);
  return (
    <Page
      name={name}
      fadesIn
      scrollRef={scrollRef}
      header={
        <StrokeHeader
          backTarget={backTarget}
          homeTarget="EventsMain"
          renderPhone={isHeartAttack && tab === 'steps'}
        />
      }
      strip={
        <>
          <ConnectionBanner />
          {isArchived ? <ArchivedPatient /> : <PathwayPatientBar />}
        </>
      }
      pad={actions && <View style={ScreenStyles.footer}>{actions}</View>}
      footer={
        tab && (isWatched ? <ViewerTabs active={tab} events="EventsMain" /> : <PathwayTabs active={tab} />)
      }
    >
      {title && <ModalTitle titleText={title} />}
      {children}
    </Page>
  );
}
