/*
 * Lists the airways of an answer as places of which one at a time is open, below a button that
 * adds another. The open place and group live in useOpenPlace, while the airways are read from the
 * answer on each render. An option, a check box and a typed reading all go through choose, which
 * asks airwayChoice for a new answer, moves the open group on and hands the answer to
 * onButtonPress. Groups of checks appear as boxes and number fields, the others as lists.
 */
import {View} from 'react-native';

import {present} from '@/core/present';
import {createStyles} from '@/platform/sizes';
import {questionOfEntry} from '@/protocols';
import {Button} from '@/ui/Button';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {AccessBlock, AccessGroup, AccessPlace, useOpenPlace} from '../controls/AccessPlace';
import {CheckBoxOption} from '../controls/CheckBoxOption';
import {pressed} from '../controls/pressed';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {Settling} from '@/ui/Settling';
import {useTypedEntry} from '../controls/useTypedEntry';
import {ValueField} from '../controls/ValueField';
import {
  airwayAdded,
  airwayChoice,
  airwayGroups,
  airwaysOf,
  airwayTitle,
  checksOf,
  choiceIn,
  groupAfterAirwayChoice,
  textAt,
  typedNumber,
  valueFault,
} from '../operations';

/**
 * One choice, given by positions: the airway in the answer, the group in the question and the
 * option in the group. Only a typed reading brings its own reading and time.
 */
interface Press {
  place: number;
  group: number;
  option: number;
  reading?: string;
  time?: Date;
}

/** How the patient is ventilated: each mask and tube, with its size, its depth and the checks of its position. */
export const AirwayAccessQuestion: QuestionView<'airwayAccess'> = (props) => {
  const {question, answer, weight, onButtonPress} = props;
  const airways = airwaysOf(answer);
  const open = useOpenPlace();
  const addAirway = pressed(airwayAdded, props);

  /** Gives the question as it was when the airway was entered, maybe in another hospital with other choices. */
  const ownQuestion = (airway?: object) => questionOfEntry(question, airway);

  // Tries to store a press and tells whether it did. The time defaults to the moment of the call.
  // The options are looked up in the airway's own question, so a position keeps the meaning it had
  // when the airway was entered.
  const choose = ({time = present(), ...press}: Press): boolean => {
    const own = ownQuestion(airways[press.place]);
    const value = airwayChoice(own, answer, {...press, weight}, time);
    if (value) {
      // Read from the new value, because answer still holds the airway as it was before this
      // press, and the next group depends on what was just chosen.
      const airway = airwaysOf(value)[press.place];
      open.setGroup(groupAfterAirwayChoice(own, airway, press.group, weight));
      onButtonPress(value);
    } else if (press.reading === undefined) open.setGroup(null);
    // Reading needs this result to tell an accepted entry from a refused one. A refused reading
    // leaves the open group alone, whereas a refused option closes it.
    return value !== null;
  };

  return (
    <View testID={testIdOf(question)} style={styles.question}>
      <Settling after={airways.length}>
        <Button
          text="+ Add Airway"
          kind="quiet"
          testID={testIdOf(question, 'add')}
          onPress={() => {
            // The airways are still those of this render, so their number is the place of the one
            // being added: with places 0 and 1 in use, place 2 opens.
            addAirway();
            open.startAt(airways.length);
          }}
          style={styles.add}
        />
      </Settling>
      {airways.map((airway, place) => (
        <AccessPlace
          key={place}
          title={airwayTitle(question, airways, place)}
          isOpen={open.place === place}
          onToggle={() => open.setPlace(open.place === place ? null : place)}
          openGroup={open.group}
          testID={testIdOf(question, `airway-${place}`)}
        >
          {airwayGroups(ownQuestion(airway), airway, weight).map(({group, text, isChecks, options}) => {
            // The airway's place isn't part of this ID, so group 1 has the same ID in each airway.
            // That is why Reading gets a place that ends with the airway's own.
            const testID = testIdOf(question, `group-${group}`);
            const chosen = choiceIn(airway, group);
            if (!isChecks) {
              return (
                <AccessGroup
                  key={group}
                  text={text}
                  options={options}
                  chosen={chosen}
                  chosenText={textAt(ownQuestion(airway).options?.[group] ?? {}, chosen)}
                  isOpen={open.group === group}
                  onOpen={() => open.setGroup(group)}
                  onChoose={(option) => choose({place, group, option})}
                  testID={testID}
                />
              );
            }
            const checks = checksOf(airway, group);
            return (
              <AccessBlock key={group} title={text}>
                {options.map(({option, text: check, isReading}) => {
                  const made = checks.find(({value}) => value === option);
                  const common = {testID: `${testID}-${option}`};
                  return isReading ? (
                    <Reading
                      key={option}
                      {...common}
                      name={check}
                      first={made?.freeText}
                      place={`${testID}-${option} ${place}`}
                      onSubmit={(reading, time) => choose({place, group, option, reading, time})}
                    />
                  ) : (
                    <CheckBoxOption
                      key={option}
                      {...common}
                      checkText={check}
                      checkState={!!made}
                      checkFunction={() => choose({place, group, option})}
                    />
                  );
                })}
              </AccessBlock>
            );
          })}
        </AccessPlace>
      ))}
    </View>
  );
};

interface ReadingProps {
  name: string;
  /** The first reading, which stays visible. */
  first?: string;
  /** Tells this field apart from that of another airway. */
  place: string;
  onSubmit: (reading: string, time: Date) => boolean;
  testID: string;
}

/**
 * Shows the typed text if there is some, otherwise the first reading: with 22 stored, the field
 * shows 22 until something else is typed. While an entry fades, the field's value is blank.
 */
function Reading({name, first = '', place, onSubmit, testID}: ReadingProps) {
  const {fieldOf} = useTypedEntry({
    place,
    textOf: ({reading}) => `${name}: ${reading}`,
    clears: true,
    fadingMs: 1000,
    // The text goes to onSubmit as typed; typedNumber shapes only the entry that is returned after
    // it was accepted. A refused one gives null.
    enter: ({reading = ''}, time) => (onSubmit(reading, time) ? {reading: typedNumber(reading)} : null),
  });
  const field = fieldOf('reading');
  return (
    <View style={styles.reading}>
      <Text style={styles.name}>{name}</Text>
      <ValueField
        {...field}
        value={field.fading ? '' : field.value || first}
        label={name}
        testID={testID}
        placeholder="0"
        inputMode="decimal"
        returnKeyType="done"
        autoCorrect={false}
        selectTextOnFocus
        fault={valueFault({}, field.value)}
        style={styles.field}
      />
    </View>
  );
}

const styles = createStyles({
  question: {width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.m, paddingBottom: 100},
  add: {minHeight: 60},
  reading: {flexDirection: 'row', alignItems: 'center', gap: Space.m},
  name: {...Type.body, flex: 1, fontSize: 18, fontWeight: '600', color: Colors.navyBlue},
  field: {width: 168},
});
