/*
 * Keeps an error in one part of the view tree from taking down the rest. React first calls
 * getDerivedStateFromError, whose state makes render put a message in place of the children, and
 * then componentDidCatch, which logs the error. Errors in event handlers or promises don't come
 * here.
 */
import {Component, type ReactNode} from 'react';

import {logFailure} from '@/core/logger';
import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {Page} from '@/ui/Page';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

/** Catches the errors of a screen that can't be drawn, so that the app and a running code go on. */
export class SceneBoundary extends Component<{children: ReactNode; isUnseen?: boolean}, {failed: boolean}> {
  override state = {failed: false};

  static getDerivedStateFromError() {
    return {failed: true};
  }

  override componentDidCatch(error: unknown) {
    logFailure('A screen could not be drawn', error);
  }

  override render() {
    // After Try Again failed is false and the children are built anew. If they throw again, the
    // message returns.
    if (!this.state.failed) return this.props.children;
    if (this.props.isUnseen) return null;
    return (
      <Page strip={null} style={styles.page}>
        <Text style={styles.text}>This page could not be shown.</Text>
        <Button text="Try Again" onPress={() => this.setState({failed: false})} />
      </Page>
    );
  }
}

const styles = createStyles({
  page: {justifyContent: 'center', gap: Space.l},
  text: {...Type.heading, textAlign: 'center', color: Colors.navigationBackground},
});
