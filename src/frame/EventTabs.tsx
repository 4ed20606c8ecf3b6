/** The tabs under the screens of an event, each with its way. */
import {navigate} from '@/core/runtime';
import {CareScenarioIds} from '@/scenariomodel/constants';
import type {NavigationTarget} from '@/shell/routes';
import {useSelector} from '@/ui/useSelector';

import {EventFooterTabs} from './EventFooterTabs';
import {pathways} from './eventFrame';
import {PathwayFooter} from './PathwayFooter';
import {SepsisEmrFooter} from './SepsisEmrFooter';

/**
 * The open tab by name: 'steps' becomes index 1 for a viewer and isActiveActive for somebody who
 * works on the pathway.
 */
export type EventTab = 'steps' | 'document' | 'team';

/**
 * Defined once outside the components, so both sets of tabs share the same function in each
 * render.
 */
const openDocument = () => navigate('DocumentView');
const openTeam = () => navigate('Invite');

/** For whoever only looks at the event. */
export const ViewerTabs = ({active, events}: {active: EventTab; events: NavigationTarget}) => (
  <EventFooterTabs
    activeIndex={active === 'steps' ? 1 : active === 'document' ? 2 : 3}
    firstTabOnPress={() => navigate(events)}
    secondTabOnPress={openDocument}
    thirdTabOnPress={openTeam}
  />
);

/** For whoever works on a pathway. */
export function PathwayTabs({active}: {active: EventTab}) {
  const typeId = useSelector((state) => state.scenario.typeId);
  const pathway = pathways[typeId];
  // An event type without an entry in pathways gets no tabs, and below this line the entry can be
  // read.
  if (!pathway) return null;
  // Exactly one of the three is true, as active has one value at a time.
  const tabs = {
    isActiveActive: active === 'steps',
    isDocumentActive: active === 'document',
    isShareActive: active === 'team',
  };
  // This footer is handed only the flags, without a label or press handlers.
  if (typeId === CareScenarioIds.SEPSISEMRID) return <SepsisEmrFooter {...tabs} />;
  return (
    <PathwayFooter
      {...tabs}
      typeText={pathway.tab}
      onPressActive={() => navigate(pathway.steps)}
      onPressDocument={openDocument}
      onPressShare={openTeam}
    />
  );
}
