import {StyleSheet} from 'react-native';

import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';

/** Under the fields for a new password. */
export const PasswordRule = () => <Text style={styles.text}>Passwords must be at least 8 characters</Text>;

const styles = StyleSheet.create({text: {...Type.note, color: Colors.mediumGrey}});
