import {Component, type ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';

import {logFailure} from '@/core/logger';
import {Button} from '@/ui/Button';
import {Text} from '@/ui/Text';
import {Colors} from '@/ui/theme';

/** A screen that can't be drawn takes neither the app nor a running code with it. */
export class SceneBoundary extends Component<{children: ReactNode}, {failed: boolean}> {
  override state = {failed: false};

  static getDerivedStateFromError() {
    return {failed: true};
  }

  override componentDidCatch(error: unknown) {
    logFailure('A screen could not be drawn', error);
  }

  override render() {
    if (!this.state.failed) return this.props.children;
    return (
      <View style={styles.page}>
        <Text style={styles.text}>This page could not be shown.</Text>
        <Button text="Try Again" onPress={() => this.setState({failed: false})} />
      </View>
    );
  }
}

const styles = StyleSheet.create({
  page: {flex: 1, justifyContent: 'center', gap: 20, padding: 30, backgroundColor: Colors.lightGrey},
  text: {textAlign: 'center', color: Colors.navigationBackground, fontSize: 20},
});
