/*
 * Keeps the typed text in its own state and reports each change to the parent, which has to do the
 * filtering. While the field holds text, its right side shows a count read from the scenario and a
 * button that clears the text; an empty field shows a search icon there.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {QUESTION_WIDTH} from '@/questiontypes/controls/questionWidth';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

interface MedSearchBarProps {
  /** Runs after every change. */
  getSearchText: (text: string) => void;
  placeholderText: string;
  /** The text at the start. */
  searchText: string;
}

export function MedSearchBar({getSearchText, placeholderText, searchText}: MedSearchBarProps) {
  // The prop is read at the first render and ignored afterwards. A parent that changes searchText
  // later must mount the bar anew to show it.
  const [text, setText] = useState(searchText);
  // Zero and a missing count both read as "No Results", because the text below tests the count for
  // truth.
  const count = useSelector(({scenario}) => scenario.custom[ScenarioKeys.NUMBER_OF_FILTERED_ITEMS]);
  // Typing and the clear button share this path, so the field and the parent's filter cannot drift
  // apart; clearing passes an empty string.
  const change = (typed: string) => {
    setText(typed);
    getSearchText(typed);
  };
  return (
    <TextField
      testID="MedSearch"
      value={text}
      onChangeText={change}
      placeholder={placeholderText}
      autoCorrect={false}
      returnKeyType="go"
      style={styles.field}
      textStyle={!text && styles.empty}
      right={
        text ? (
          <View style={styles.found}>
            <Text style={styles.count}>{count ? `${count} Results` : 'No Results'}</Text>
            <Touchable aria-label="Clear" keepsFocus onPress={() => change('')} style={styles.icon}>
              <Icon name="close-circle" size={24} color={Colors.redBackground} />
            </Touchable>
          </View>
        ) : (
          <View style={styles.icon}>
            <Icon name="search" size={24} color={Colors.mediumGrey} />
          </View>
        )
      }
    />
  );
}

const styles = createStyles({
  field: {maxWidth: QUESTION_WIDTH},
  empty: {fontStyle: 'italic'},
  found: {flexDirection: 'row', alignItems: 'center', paddingLeft: Space.s},
  count: {...Type.note, fontVariant: ['tabular-nums'], color: Colors.mediumGrey},
  icon: {width: Metrics.touchTarget, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center'},
});
