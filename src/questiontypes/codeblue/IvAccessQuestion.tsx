/*
 * Lets the user pick a kind of access, then add, open and fill in the sites of that kind. The
 * answer holds the sites, while the chosen kind and the open place are state of the view and are
 * lost when it unmounts. With no kind chosen, the filled sites of all kinds are listed, and a
 * press on one leads to its kind with that site open. With a kind chosen, each of its sites
 * becomes a foldable place whose groups are drawn by SiteGroups.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {QuestionOption} from '@/scenariomodel/types';
import {Button} from '@/ui/Button';
import {asGroupTitle} from '@/ui/headings';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {testIdOf, type QuestionView} from '../contract';
import {AccessLine, AccessPlace, useOpenPlace} from '../controls/AccessPlace';
import {CheckCircle} from '../controls/CheckCircle';
import {pressed} from '../controls/pressed';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {Settling} from '@/ui/Settling';
import {choiceIn, groupsOfSite, listOf, siteAdded, sitesOf, textAt} from '../operations';
import {SiteGroups} from './SiteGroups';

/** The patient's lines. The user chooses a kind first. Until then, the sites of all kinds are listed. */
export const IvAccessQuestion: QuestionView<'ivaccess'> = (props) => {
  const {question, answer} = props;
  const kinds = listOf<QuestionOption>(question.options);
  // Null means that no kind is chosen yet. Kinds are known by their position, so 0 is a real kind
  // and the tests must compare with null, not with a falsy value.
  const [kind, setKind] = useState<number | null>(null);
  const open = useOpenPlace();
  const addSite = pressed(siteAdded, props);

  const sites = kind === null ? [] : sitesOf(answer, kind);
  const all = kinds.flatMap(({text}, kindOfSite) =>
    sitesOf(answer, kindOfSite).flatMap((site, place) => {
      // The line under a site's title is the text of its choice in the first group. A kind without
      // groups falls back to an empty object, so the lookup still has something to read.
      const detail = textAt(groupsOfSite(question, kindOfSite, site)[0] ?? {}, choiceIn(site, 0));
      const isEmptied = Object.keys(site).length === 0; // a struck-out site keeps its number, and can be entered again
      // Returning an empty array lets flatMap drop the site without moving the others. If the
      // first of two sites is emptied, the list shows only "#2", with place 1, so its number and
      // test ID stay the same.
      return isEmptied ? [] : {kindOfSite, place, title: `${text} #${place + 1}`, detail};
    }),
  );
  return (
    <View testID={testIdOf(question)} style={styles.question}>
      <View role="radiogroup" aria-label={question.text} style={styles.kinds}>
        {kinds.map(({text = ''}, position) => (
          <Touchable
            key={position}
            role="radio"
            aria-checked={kind === position}
            aria-label={text}
            testID={testIdOf(question, position)}
            onPress={() => {
              setKind(position);
              // A place is only a position within one kind. If it stayed open, place 1 of the old
              // kind would open the second site of the new one.
              open.startAt(null);
            }}
            reach="none"
            style={[styles.kind, kind === position && styles.chosenKind]}
          >
            <CheckCircle checked={kind === position} />
            <Text style={styles.kindText}>{text}</Text>
          </Touchable>
        ))}
      </View>
      {kind === null ? (
        <>
          <Text {...asGroupTitle} style={styles.heading}>
            Current Sites:{' '}
          </Text>
          {all.length === 0 && <Text style={styles.none}>None</Text>}
          {all.map(({kindOfSite, place, title, detail}) => (
            <View key={title} style={styles.site}>
              <AccessLine
                text={title}
                detail={detail}
                testID={testIdOf(question, `site-${kindOfSite}-${place}`)}
                onPress={() => {
                  // Kind and place have to be set together, since the place means nothing without
                  // its kind. Setting the kind also replaces this list with the places of that
                  // kind.
                  setKind(kindOfSite);
                  open.setPlace(place);
                }}
              >
                <Icon name="chevron-forward" size={20} color={Colors.lightBlue} />
              </AccessLine>
            </View>
          ))}
        </>
      ) : (
        <>
          <Settling after={sites.length}>
            <Button
              text="Add New Site"
              kind="quiet"
              testID={testIdOf(question, 'add')}
              onPress={() => {
                addSite({kind});
                // The sites were read before the press, so their number is the position of the one
                // being added. With two sites present, the new one is place 2 and is titled "#3".
                open.startAt(sites.length);
              }}
            />
          </Settling>
          {sites.map((site, place) => (
            <AccessPlace
              key={`${kind}-${place}`}
              title={`${kinds[kind]?.text} #${place + 1}`}
              isOpen={open.place === place}
              onToggle={() => open.setPlace(open.place === place ? null : place)}
              openGroup={open.group}
              testID={testIdOf(question, `site-${kind}-${place}`)}
            >
              <SiteGroups {...props} kind={kind} site={site} place={place} open={open} />
            </AccessPlace>
          ))}
        </>
      )}
    </View>
  );
};

const styles = createStyles({
  question: {width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.m},
  kinds: {flexDirection: 'row', flexWrap: 'wrap', gap: Space.s},
  kind: {
    flexGrow: 1,
    flexBasis: '40%',
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.m,
    paddingHorizontal: Space.m,
    borderRadius: 4,
    borderWidth: 1,
    borderColor: Colors.dividersLight,
    backgroundColor: Colors.white,
  },
  chosenKind: {borderColor: '#88D3E5', backgroundColor: Colors.selectedInterventionButton},
  kindText: {...Type.body, fontWeight: '600', color: Colors.navigationBackground},
  heading: {...Type.body, fontWeight: '700', color: Colors.navigationBackground},
  none: {...Type.body, color: Colors.mediumGrey},
  site: {borderRadius: 4, backgroundColor: Colors.white},
});
