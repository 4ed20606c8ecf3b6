/*
 * Edits the disposition of a code as one local object, filled from the store when the page opens.
 * Every change is merged into that object and dispatched at once. Save then dispatches the whole
 * object through saveDisposition and goes to DocumentView, while Skip only navigates. Titles and
 * labels come from a step of the scenario, and the transfer choices depend on the outcome.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {dispatch, getState, navigate} from '@/core/runtime';
import {formatTime, readTime} from '@/core/time';
import {ScenarioFooter} from '@/frame/ScenarioFooter';
import {ScenarioHeader} from '@/frame/ScenarioHeader';
import {createStyles} from '@/platform/sizes';
import {ChoiceCard} from '@/questiontypes/controls/ChoiceCard';
import {QUESTION_WIDTH} from '@/questiontypes/controls/questionWidth';
import {DATETIME_FORMATS} from '@/scenariomodel/constants';
import {ENDCODE_DISPOSITION_STEP_NUMBER} from '@/scenariomodel/keys';
import {endOfCode} from '@/scenariomodel/outcomes';
import {setEndCodeDispostion} from '@/scenariomodel/scenario/answering';
import type {EndCodeDispositionInfo} from '@/scenariomodel/types';
import {Button} from '@/ui/Button';
import {DateTimeField} from '@/ui/DateTimeField';
import {Labelled} from '@/ui/Labelled';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {TextField} from '@/ui/TextField';
import {Space} from '@/ui/theme';
import {PageTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {openDisposition, saveDisposition, transferChoices} from '../flow/disposition';

/**
 * Shared by the field and formatTime, so the stored text has the form that the user sees, such as
 * 03/05/2024 13:35.
 */
const FORMAT = DATETIME_FORMATS.MM_DD_YYYY_HHMM;

/** The last page of a code: where the patient went, who told the family, and when the team was done. */
export function EndCodeDisposition() {
  const step = useSelector(({scenario}) => scenario.steps[ENDCODE_DISPOSITION_STEP_NUMBER]);
  // Decides which transfer choices are offered. The options and the lookup of a pressed position
  // use the same list, so position 1 yields the second text shown. The text is stored, not the
  // position, because positions mean something else under another outcome's list.
  const outcome = useSelector(({scenario}) => endOfCode(scenario.answers));
  // Read once on mount. Later store changes do not reach the fields, so the local object is what
  // counts while the page is open.
  const [entered, setEntered] = useState(() => openDisposition(getState()));
  const change = (field: EndCodeDispositionInfo) => {
    // The store receives the merged object, not only the changed field. As this happens on every
    // change, Skip does not take back what was entered.
    const next = {...entered, ...field};
    setEntered(next);
    dispatch(setEndCodeDispostion(next));
  };
  // Dispatches the local object before navigating, while the page still holds it.
  const save = () => {
    dispatch(saveDisposition(entered));
    navigate('DocumentView');
  };
  // This return must stay below all the hooks, because React needs the same hooks to run on every
  // render, with or without a step.
  if (!step) return null;

  // The questions are taken by position: transfer, family, time. Another order in the step would
  // put labels on the wrong fields, and fewer than three questions would break the reads below.
  const [transferred, family, done] = step.questions;
  return (
    <Page
      ground="#FFFFFF"
      header={<ScenarioHeader />}
      strip={null}
      pad={
        <View style={[ScreenStyles.footer, styles.buttons]}>
          <Button kind="quiet" text="Skip" onPress={() => navigate('DocumentView')} style={styles.button} />
          <Button text="Save" onPress={save} style={styles.button} />
        </View>
      }
      footer={<ScenarioFooter />}
      style={styles.page}
    >
      <PageTitle titleText={step.text} />
      <ChoiceCard
        role="radio"
        question={{...transferred!, options: transferChoices(outcome).map((text) => ({text}))}}
        isChosen={({text}) => text === entered.transferredToValue}
        onPress={(position) => change({transferredToValue: transferChoices(outcome)[position]})}
      />
      <Labelled label={family!.text}>
        <TextField
          label={family!.text}
          placeholder="Name"
          autoCorrect={false}
          autoCapitalize="none"
          returnKeyType="next"
          value={entered.familyNotified ?? ''}
          onChangeText={(familyNotified) => change({familyNotified})}
        />
      </Labelled>
      <Labelled label={done!.text}>
        <DateTimeField
          label={done!.text}
          placeholder="Select Date"
          format={FORMAT}
          value={readTime(entered.timeResuscitationDate)}
          onChange={(time) => change({timeResuscitationDate: formatTime(time, FORMAT)})}
        />
      </Labelled>
    </Page>
  );
}

/**
 * Used by both the page and the button row, so that their widths are capped alike.
 */
const width = {maxWidth: QUESTION_WIDTH + 2 * Space.l};

const styles = createStyles({
  page: width,
  buttons: {...width, flexDirection: 'row'},
  button: {flex: 1},
});
