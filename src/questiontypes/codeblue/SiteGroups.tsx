/*
 * One vascular access is drawn as a list of groups, with a name field in place of the options
 * where the group asks who placed it. A choice makes a new answer through siteChoice, the updated
 * site decides which group opens next, and then the answer is reported. Typed texts take another
 * way, through siteText, and leave the open group alone. Which group is open is state of the
 * caller, passed in as open.
 */
import {Fragment, type ComponentProps} from 'react';
import {View} from 'react-native';

import {present} from '@/core/present';
import {createStyles} from '@/platform/sizes';
import type {AccessPlace} from '@/scenariomodel/answerForms';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {AccessGroup, type useOpenPlace} from '../controls/AccessPlace';
import {KeptText} from '../controls/KeptText';
import {pressed} from '../controls/pressed';
import {
  asksWhoPlaced,
  choiceIn,
  groupAfterSiteChoice,
  groupsOfSite,
  isPlacedBy,
  listOf,
  siteChoice,
  sitesOf,
  siteText,
  takesText,
  textAt,
} from '../operations';

type Props = ComponentProps<QuestionView<'ivaccess'>> & {
  /** The position of the kind, and the position of the site in its list. */
  kind: number;
  place: number;
  /**
   * What is chosen so far, by the position of the group. An entry is an object such as {value: 2},
   * or a bare 2 in older records.
   */
  site: AccessPlace;
  open: ReturnType<typeof useOpenPlace>;
};

/** The choices for one vascular access: site, side, size and status, and who placed it. */
export function SiteGroups(props: Props) {
  const {question, answer, kind, place, site, open, onButtonPress} = props;
  const groups = groupsOfSite(question, kind, site);
  const storeText = pressed(siteText, props);

  const choose = (group: number, option: number) => {
    // No value means that nothing has to be stored, as when the chosen size is pressed again. The
    // group just closes, without a report.
    const value = siteChoice(question, answer, {kind, place, group, option}, present());
    if (!value) return open.setGroup(null);
    // The site is read from the new value, because the site in the props is still the one before
    // this choice.
    open.setGroup(groupAfterSiteChoice(groups, sitesOf(value, kind)[place], {group, option}));
    onButtonPress(value);
  };

  // The position is more than a key: it reads the entry of the site and is stored with the choice.
  // Filtering or sorting the groups here would attach choices to the wrong group.
  return groups.map((group, position) => {
    const {text = '', options} = group;
    const testID = testIdOf(question, `group-${position}`);
    const chosen = choiceIn(site, position);
    // A bare position has no textEntry, so an older entry gives undefined here and the field has
    // no text to start with.
    const textEntry = (site[position] as {textEntry?: string} | undefined)?.textEntry;
    if (isPlacedBy(group)) {
      // The name is merely not drawn; this branch doesn't remove one that is stored.
      if (!asksWhoPlaced(site, position)) return <Fragment key={position} />;
      const label = textAt(group, 0) ?? text;
      return (
        <View key={position} style={styles.placedBy}>
          <Text style={styles.label}>{label}</Text>
          <KeptText
            label={label}
            testID={testID}
            place={`${testID} ${kind} ${place}`}
            start={textEntry}
            style={styles.name}
            onEnter={(name, time) =>
              storeText({kind, place, group: position, option: true, text: name}, time)
            }
          />
        </View>
      );
    }
    // The first group also carries the number of the site, counted from one: with place 1, "Site"
    // becomes "Site #2".
    return (
      <AccessGroup
        key={position}
        text={text}
        title={position === 0 ? `${text} #${place + 1}` : text}
        options={listOf<string>(options).map((optionText, option) => ({option, text: optionText}))}
        chosen={chosen}
        chosenText={textAt(group, chosen)}
        isOpen={open.group === position}
        onOpen={() => open.setGroup(position)}
        onChoose={(option) => choose(position, option)}
        testID={testID}
        beside={(option, optionText) => {
          if (!takesText(group, optionText)) return null;
          // Stored text is shown beside the chosen option alone, and the others start empty.
          // Focusing the field of another option chooses that option first, so the text that
          // follows belongs to it. The option is part of the place, which keeps unfinished texts
          // of two options apart.
          return (
            <KeptText
              label={`${text}, ${optionText}`}
              testID={`${testID}-text`}
              place={`${testID} ${kind} ${place} ${option}`}
              placeholder="0"
              start={chosen === option ? textEntry : ''}
              style={styles.name}
              onFocus={() => chosen !== option && choose(position, option)}
              onEnter={(typed, time) => storeText({kind, place, group: position, option, text: typed}, time)}
            />
          );
        }}
      />
    );
  });
}

const styles = createStyles({
  placedBy: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.m,
    padding: Space.m,
    borderTopWidth: 1,
    borderColor: Colors.lightGrey,
  },
  label: {...Type.body, color: Colors.navigationBackground},
  name: {flex: 1},
});
