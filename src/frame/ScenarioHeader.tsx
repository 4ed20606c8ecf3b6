/*
 * Builds the header of an event as a stack of pieces. `headerOf` derives an ordered list from the
 * selected view, and `Piece` maps each entry to its component. The caller's targets go to every
 * piece, but only the two bars with a back arrow use them.
 */
import {shallowEqual} from 'react-redux';

import type {NavigationTarget} from '@/shell/routes';
import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {HeaderBar} from '@/ui/HeaderBar';
import {useSelector} from '@/ui/useSelector';

import {CodeBlueMiniTimerStrip} from './CodeBlueMiniTimerStrip';
import {eventView, headerOf, type HeaderPiece} from './eventFrame';
import {PathwayPatientBar} from './PathwayPatientBar';
import {PatientInfoBar} from './PatientInfoBar';
import {StrokeHeader} from './StrokeHeader';
import {TotalTimerHeader} from './TotalTimerHeader';

interface ScenarioHeaderProps {
  /** Where the back arrow of a running code leads. */
  lastPage?: NavigationTarget;
  /** For a screen that was opened from the document: all its back arrows lead there. */
  backTarget?: NavigationTarget;
}

/** Over the document of an event and the screens around it. */
export function ScenarioHeader(ways: ScenarioHeaderProps) {
  const view = useSelector(eventView, shallowEqual);
  // The kind of a piece is its React key, so a kind may occur only once in the list. `ways` is
  // spread last and would win over a field of the same name in a piece.
  return headerOf(view).map((piece) => <Piece key={piece.piece} {...piece} {...ways} />);
}

function Piece(given: HeaderPiece & ScenarioHeaderProps) {
  switch (given.piece) {
    case 'eventBar':
      // The caller's target outranks the one that the view suggests.
      return <StrokeHeader backTarget={given.backTarget ?? given.back} homeTarget={given.home} />;
    case 'backBar':
      // `BackBar` receives the winner as `lastPage`: first `backTarget`, then `lastPage`, and if
      // both are absent, the page remembered in the store.
      return <BackBar lastPage={given.backTarget ?? given.lastPage} />;
    case 'codeBar':
      return <TotalTimerHeader disableEndCode={!given.canEnd} />;
    case 'patientBar':
      return <ArchivedPatient />;
    case 'pathwayBar':
      return <PathwayPatientBar />;
    case 'connection':
      return <ConnectionBanner />;
    case 'miniTimers':
      return <CodeBlueMiniTimerStrip />;
  }
}

function BackBar({lastPage}: ScenarioHeaderProps) {
  const remembered = useSelector((state) => state.app.documentLastPage);
  return <HeaderBar hideNotificationIcon backTarget={lastPage ?? remembered ?? undefined} />;
}

export function ArchivedPatient() {
  const initials = useSelector((state) => state.scenario.initials);
  const room = useSelector((state) => state.scenario.room);
  const facility = useSelector((state) => state.scenario.facility);
  return <PatientInfoBar patientInitials={initials} roomNumber={room} facility={facility} />;
}
