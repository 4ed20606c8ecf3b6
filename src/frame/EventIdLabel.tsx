import {AppConfig} from '@/core/config';
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

/** The server's number of the event, for the one customer whose staff files events by it. */
export function EventIdLabel() {
  const id = useSelector((state) => state.scenario.serverId);
  if (!AppConfig.larkspurUser || !(id > 0)) return null;
  return <Text style={styles.label}>Event ID: {id}</Text>;
}

const styles = createStyles({label: {...Type.note, color: Colors.navigationBackground}});
