import {setShowNoticeTray} from '@/core/notices/operations';
import {dispatch} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {SidePanel} from '@/ui/SidePanel';
import {useOpened} from '@/ui/useOpened';
import {useSelector} from '@/ui/useSelector';

import {NoticeTrayList} from './NoticeTrayList';

/** The list of notifications. It slides in from the side of the bell, over any screen. */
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
