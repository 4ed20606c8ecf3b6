import {StyleSheet, View} from 'react-native';

import type {NavigationTarget} from '@/shell/routes';
import {FullButton} from '@/ui/FullButton';
import {ModuleHeader} from '@/ui/ModuleHeader';
import {ScrollPage} from '@/ui/ScrollPage';
import {Text} from '@/ui/Text';
import {Colors} from '@/ui/theme';

interface ImportantMessageViewProps {
  headerTitle: string;
  title: string;
  /** Without it the message asks a new user to confirm the e-mail address. */
  contentText?: string;
  /** Until when that is to happen. */
  verifyDate?: string;
  backTarget?: NavigationTarget;
  onContinue: () => unknown;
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
  return (
    <View style={styles.page}>
      <ModuleHeader moduleText={headerTitle} backTarget={backTarget} />
      <ScrollPage style={styles.column}>
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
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
      </ScrollPage>
      <FullButton text="Continue" onPress={() => onContinue()} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: Colors.background},
  column: {width: '84%', maxWidth: 500, alignSelf: 'center', justifyContent: 'center', paddingVertical: 20},
  title: {marginBottom: 20, fontSize: 24, fontWeight: '300', color: Colors.redBackground},
  message: {fontSize: 20, lineHeight: 28, color: Colors.mediumGrey},
  bold: {fontWeight: '700'},
});
