import type {ReactNode} from 'react';
import {View} from 'react-native';

import {ScenarioSelectors} from '@/core/selectors';
import {ScenarioFooter} from '@/frame/ScenarioFooter';
import {ScenarioHeader} from '@/frame/ScenarioHeader';
import {createStyles} from '@/platform/sizes';
import {CodeBlueModes} from '@/scenariomodel/keys';
import {Button} from '@/ui/Button';
import {CloseButton} from '@/ui/CloseButton';
import {LoadingIndicator} from '@/ui/LoadingIndicator';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Space} from '@/ui/theme';
import {ModalTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

interface PhotoPageProps {
  /** The camera and a single picture take the whole place between header and footer. */
  isFilled?: boolean;
  hasHeader?: boolean;
  title?: string;
  /** Of the icon beside the title. */
  onClose?: () => void;
  /** Buttons side by side, in the reach of the thumb. */
  actions?: ReactNode;
  children?: ReactNode;
}

/** The photo screens lead back to the document, which they are opened from. */
export function PhotoPage({isFilled, hasHeader = true, title, onClose, actions, children}: PhotoPageProps) {
  const isArchived = useSelector(({scenario}) => scenario.status !== 'active');
  const mode = useSelector(ScenarioSelectors.getCbMode);
  const codePage = mode === CodeBlueModes.MODE_ROSC ? 'RoscCB' : 'MainCompressionCB';
  return (
    <Page
      key={title}
      name={title ? undefined : 'Photo'}
      scrolls={!isFilled}
      fadesIn
      header={hasHeader && <ScenarioHeader backTarget="DocumentView" />}
      strip={null}
      pad={actions && <View style={[ScreenStyles.footer, styles.row]}>{actions}</View>}
      footer={!isArchived && <ScenarioFooter lastPage={codePage} />}
    >
      {title && (
        <View style={styles.row}>
          <View style={styles.title}>
            <ModalTitle titleText={title} />
          </View>
          {onClose && <CloseButton onPress={onClose} />}
        </View>
      )}
      {children}
    </Page>
  );
}

interface SaveActionsProps {
  isSaving?: boolean;
  onRetake: () => void;
  onSave: () => void;
}

/** Under a picture that was just taken. */
export const SaveActions = ({isSaving, onRetake, onSave}: SaveActionsProps) => (
  <>
    <View style={styles.half}>
      <Button kind="quiet" text="Retake" onPress={onRetake} />
    </View>
    <View style={styles.half}>
      {isSaving ? (
        <LoadingIndicator isButton text="SAVING..." />
      ) : (
        <Button text="Save Photo" onPress={onSave} />
      )}
    </View>
  </>
);

const styles = createStyles({
  row: {flexDirection: 'row', alignItems: 'center', gap: Space.m},
  title: {flex: 1},
  half: {flex: 1},
});
