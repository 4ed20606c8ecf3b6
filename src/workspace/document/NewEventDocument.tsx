import {ScrollView} from 'react-native';

interface NewEventDocumentProps {
  /** When the event was last brought up to date, in UTC. */
  lastUpdated: string;
}

/** The document of a code as it grows: phase by phase. It scrolls by itself and fills the place that it is given. */
export function NewEventDocument({lastUpdated}: NewEventDocumentProps) {
  return <ScrollView testID="EventDocument" accessibilityHint={lastUpdated} />;
}
