import {View, type ViewProps} from 'react-native';

/** What a screen is about, between its bars. */
export const Main = (props: ViewProps) => <View {...props} role="main" />;
