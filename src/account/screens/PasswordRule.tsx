import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';

/** Under the fields for a new password. */
export const PasswordRule = () => <Text style={styles.text}>Passwords must be at least 8 characters</Text>;

const styles = createStyles({text: {...Type.note, color: Colors.mediumGrey}});
