import {useState} from 'react';
import {View} from 'react-native';
import {shallowEqual} from 'react-redux';

import {dispatch, getState, navigate} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {editPatient} from '@/frame/editPatient';
import {SectionBar} from '@/frame/SectionBar';
import {createStyles} from '@/platform/sizes';
import {
  isEndCodeDispositionInfoPresent,
  isPatientInfoPresent,
  isPreDocComplete,
  isStaffInfoPresent,
} from '@/scenariomodel/scenario/checks';
import type {RouteKey} from '@/shell/routes';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

const lastPage = 'DocumentView';

/** What the team documents after a code, whether it is there, and where it is entered. */
const ITEMS = [
  {
    text: 'Patient Information',
    isDone: isPatientInfoPresent,
    open: () => editPatient(getState().app.lastRoute as RouteKey | ''),
  },
  {
    text: 'Resuscitation Staff Entry',
    isDone: isStaffInfoPresent,
    open: () => navigate('CodeBlueStaffPage', {lastPage, flowEnded: true}),
  },
  {
    text: 'Post-Resuscitation Disposition',
    isDone: isEndCodeDispositionInfoPresent,
    open: () => navigate('EndCodeDisposition', {lastPage}),
  },
  {
    text: 'Pre-Documentation Interventions',
    isDone: isPreDocComplete,
    open: () => navigate('PreCodeDocumentation', {lastPage}),
  },
];

export function PostCodeChecklist({startExpanded}: {startExpanded: boolean}) {
  const [isOpen, setOpen] = useState(startExpanded);
  const isReadOnly = useSelector(ScenarioSelectors.getReadOnly);
  const done = useSelector(() => ITEMS.map(({isDone}) => dispatch(isDone())), shallowEqual);
  return (
    <View>
      <SectionBar title="Post-Resuscitation Checklist" isOpen={isOpen} onToggle={() => setOpen(!isOpen)} />
      {isOpen && (
        <View style={styles.items}>
          {ITEMS.map(({text, open}, place) => (
            <Touchable
              key={text}
              aria-label={done[place] ? `${text}, done` : text}
              disabled={isReadOnly}
              reach="none"
              onPress={open}
              style={styles.item}
            >
              <Icon
                name={done[place] ? 'checkbox' : 'square-outline'}
                size={24}
                color={done[place] ? Colors.lightBlue : Colors.mediumGrey}
              />
              <Text style={styles.text}>{text}</Text>
              {!isReadOnly && <Icon name="chevron-forward" size={20} color={Colors.mediumGrey} />}
            </Touchable>
          ))}
        </View>
      )}
    </View>
  );
}

const styles = createStyles({
  items: {backgroundColor: Colors.white, borderRadius: 4},
  item: {
    minHeight: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.s,
    paddingHorizontal: Space.m,
    opacity: 1, // a viewer reads it too
  },
  text: {...Type.body, flex: 1, color: Colors.navigationBackground},
});
