import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';

/** What a page has found out, to be read at a glance. */
export const Result = ({text}: {text: string}) => (
  <Text role="heading" style={{...Type.title, color: Colors.navigationBackground}}>
    {text}
  </Text>
);
