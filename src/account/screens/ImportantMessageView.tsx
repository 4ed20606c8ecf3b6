import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {NavigationTarget} from '@/shell/routes';
import {FullButton} from '@/ui/FullButton';
import {ModuleHeader} from '@/ui/ModuleHeader';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';
import {ScreenTitle} from '@/ui/titles';
import {useVisit, type Visit} from '@/ui/useVisit';

interface ImportantMessageViewProps {
  headerTitle: string;
  title: string;
  /** Without it the message asks a new user to confirm the e-mail address. */
  contentText?: string;
  /** Until when that is to happen. */
  verifyDate?: string;
  backTarget?: NavigationTarget;
  /** Whatever it waits for goes through the visit. */
  onContinue: (visit: Visit) => unknown;
}

/** One message that has to be read before anything else. */
export function ImportantMessageView({
  headerTitle,
  title,
  contentText = '',
  verifyDate = '',
  backTarget,
  onContinue,
}: ImportantMessageViewProps) {
  const visit = useVisit();
  return (
    <Page
      header={<ModuleHeader moduleText={headerTitle} backTarget={backTarget} />}
      strip={null}
      footer={
        <View style={ScreenStyles.footer}>
          <FullButton text="Continue" onPress={() => onContinue(visit)} />
        </View>
      }
      plain
    >
      <ScreenTitle titleText={title} />
      <Text style={styles.message}>
        {contentText || (
          <>
            There is one final step to complete. We have sent you an email to verify your Morvane account.
            <Text style={styles.bold}>
              {' You will not have team functionality until you verify your account. '}
            </Text>
            Please verify by<Text style={styles.bold}>{` ${verifyDate}.`}</Text>
          </>
        )}
      </Text>
    </Page>
  );
}

const styles = createStyles({
  message: {...Type.heading, fontWeight: '400', color: Colors.mediumGrey},
  bold: {fontWeight: '700'},
});
