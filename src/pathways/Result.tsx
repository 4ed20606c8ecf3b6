import {asTitle} from '@/ui/headings';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

/** What a page has found out, to be read at a glance. */
export const Result = ({text, isWarning = false}: {text: string; isWarning?: boolean}) => (
  <Text
    {...asTitle}
    style={{
      ...Type.title,
      marginBottom: Space.s,
      color: isWarning ? Colors.redBackground : Colors.navigationBackground,
    }}
  >
    {text}
  </Text>
);
