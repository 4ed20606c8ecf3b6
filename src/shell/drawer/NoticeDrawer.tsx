import {setShowNoticeTray} from '@/core/notices/operations';
import {dispatch} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {SidePanel} from '@/ui/SidePanel';
import {useOpened} from '@/ui/useOpened';
import {useSelector} from '@/ui/useSelector';

import {NoticeTrayList} from './NoticeTrayList';

/** Slides in from the bell's side, over whatever screen is on display. */
export function NoticeDrawer() {
  const open = useSelector((state) => state.notice.showNoticeTray);
  const wasOpen = useOpened(open);
  if (!wasOpen) return null;
  return (
    <SidePanel
      title="Notifications"
      isOpen={open}
      onClose={() => dispatch(setShowNoticeTray(false))}
      testID="noticeDrawer"
      style={styles.drawer}
    >
      <NoticeTrayList />
    </SidePanel>
  );
}

const styles = createStyles({drawer: {width: '100%', maxWidth: 430}});
