import {navigate} from '@/core/runtime';
import {ScenarioFooter} from '@/frame/ScenarioFooter';
import {ScenarioHeader} from '@/frame/ScenarioHeader';
import type {NavigationTarget} from '@/shell/routes';
import {Page} from '@/ui/Page';

import {leaveStaff} from '../flow/afterCode';
import {Staff} from './Staff';

interface CodeBlueStaffPageProps {
  lastPage?: NavigationTarget;
  /** Opened from the document of a code that is over. */
  flowEnded?: boolean;
}

/** The staff page by itself. It is opened from the checklist in the document, or after a sign-in. */
export function CodeBlueStaffPage({lastPage = 'CodeBlueStaffPage', flowEnded}: CodeBlueStaffPageProps) {
  return (
    <Page
      ground="#FFFFFF"
      header={<ScenarioHeader lastPage={lastPage} />}
      strip={null}
      footer={<ScenarioFooter lastPage={lastPage} />}
    >
      <Staff onLeave={(isByKeyboard) => (isByKeyboard ? navigate(lastPage) : leaveStaff(flowEnded))} />
    </Page>
  );
}
