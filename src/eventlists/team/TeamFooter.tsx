/*
 * Chooses the tabs under the team from the kind of event and the user's part in it. The order of
 * the checks matters: watchers are dealt with first, then the other pathways, and only a code that
 * the user leads reaches the code's own footer.
 */
import {shallowEqual} from 'react-redux';

import {getState, navigate} from '@/core/runtime';
import {CodeBlueFooter} from '@/frame/CodeBlueFooter';
import {eventView} from '@/frame/eventFrame';
import {PathwayTabs, ViewerTabs} from '@/frame/EventTabs';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {confirmObserverLeaveCB} from '@/scenariomodel/scenario/asking';
import type {SceneInputs} from '@/shell/routes';
import {useSelector} from '@/ui/useSelector';

/** Under the team: the same tabs as under the other screens of the event. */
export function TeamFooter({lastPage, lastActivePage}: SceneInputs) {
  const {careType, isWatched, isTabOff, isFinished} = useSelector(eventView, shallowEqual);
  const isCode = careType === CareScenarioIds.CODEBLUEID;
  // Who watches a running code is asked before leaving it, so the tab gets a function instead of a
  // route.
  if (isWatched) {
    return (
      <ViewerTabs active="team" events={isCode && !isFinished ? confirmObserverLeaveCB : 'EventsMain'} />
    );
  }
  if (!isCode) return <PathwayTabs active="team" />;
  if (isTabOff) return <ViewerTabs active="team" events="EventsMain" />;
  const codePage = () => lastPage ?? getState().app.inviteLastPage ?? undefined;
  return (
    <CodeBlueFooter
      isActiveActive={false}
      isShareActive
      onPressActive={() => {
        // Without a known page, or once the code is finished, the press does nothing.
        const back = lastActivePage ?? codePage();
        if (back && !isFinished) navigate(back);
      }}
      onPressDocument={() => navigate('DocumentView', {lastPage: codePage()})}
      onPressShare={() => navigate('Invite', {lastPage})}
    />
  );
}
