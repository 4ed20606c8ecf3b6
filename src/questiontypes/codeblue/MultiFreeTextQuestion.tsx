import {useEffect, useEffectEvent, useRef, useState} from 'react';
import {Animated, StyleSheet, View} from 'react-native';

import {useNativeDriver} from '@/platform/animation';
import {Text} from '@/ui/Text';
import {ApplicationStyles, Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {ValueField} from '../controls/ValueField';
import {listOf, submitMultiFreeTextAnswers} from '../operations';

const FADING_MS = 1500;

type Values = Record<string, string>;

/** Several values that make one entry, such as those of a pacemaker. It is made when the last field is left. */
export const MultiFreeTextQuestion: QuestionView<'multiFreeText'> = ({question, answer, onButtonPress}) => {
  const [values, setValues] = useState<Values>({});
  const [entered, setEntered] = useState<Values>();
  const isTyping = useRef(false);

  const leaveField = () => {
    isTyping.current = false;
    const entries = submitMultiFreeTextAnswers(question, answer, values, new Date());
    if (!entries) return;
    onButtonPress(entries);
    if (!question.clearOnEntry) return;
    // at once: whatever is typed from now on belongs to the next entry
    setValues({});
    setEntered(values);
  };

  useEffect(() => {
    if (!entered) return;
    const faded = setTimeout(() => setEntered(undefined), FADING_MS);
    return () => clearTimeout(faded);
  }, [entered]);

  // whoever leaves the screen leaves the field with it
  const leaveScreen = useEffectEvent(() => {
    if (isTyping.current) leaveField();
  });
  useEffect(() => () => leaveScreen(), []);

  return (
    <View testID={testIdOf(question)} style={styles.card}>
      <Text style={styles.title}>{question.text}</Text>
      {listOf<{id: string; unit?: string; placeholder?: string}>(question.items).map(
        ({id, unit, placeholder}) => (
          <View key={id}>
            <ValueField
              label={`${question.text}, ${unit ?? id}`}
              testID={testIdOf(question, id)}
              placeholder={entered ? '' : placeholder}
              unit={unit}
              inputMode="decimal"
              value={values[id] ?? ''}
              onChangeText={(text) => {
                setEntered(undefined);
                setValues({...values, [id]: text});
              }}
              onFocus={() => (isTyping.current = true)}
              onBlur={leaveField}
            />
            {entered && <FadingValue text={entered[id]} />}
          </View>
        ),
      )}
    </View>
  );
};

/** What was entered, over the field that is empty again. */
function FadingValue({text}: {text?: string}) {
  const [opacity] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const fade = Animated.timing(opacity, {toValue: 0, duration: FADING_MS, useNativeDriver});
    fade.start();
    return () => fade.stop();
  }, [opacity]);
  return (
    <Animated.View aria-hidden style={[styles.fading, {opacity}]}>
      <Text style={styles.value}>{text}</Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  card: {...ApplicationStyles.card, width: '100%', maxWidth: 450, gap: Space.s, padding: Space.m},
  title: {...Type.body, fontWeight: '600', color: Colors.navyBlue},
  fading: {
    position: 'absolute',
    top: 2,
    bottom: 2,
    left: 2,
    justifyContent: 'center',
    paddingHorizontal: Space.m,
    pointerEvents: 'none',
  },
  value: {...Type.heading, fontVariant: ['tabular-nums'], color: Colors.navigationBackground},
});
