/*
 * Defines the page shown once infection has been evaluated: the result, an introduction below it,
 * and the questions still open before treatment. Its parts read the scenario through selectors,
 * while the rules of infectionResult decide which questions are asked, which are awaited and where
 * the page leads. Answers go through answerInfectionResult into the same scenario. With isFed,
 * time zero is not a question of the page; an alert and the missing entry ask for it instead.
 */
import {View} from 'react-native';

import {dispatch, getState} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {SubTitleText} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {Result} from '../Result';
import {answerInfectionResult} from './answering';
import {isOnPage, Steps, timeZeroOf} from './event';
import {
  afterInfection,
  asksAfterInfection,
  hasNoInfection,
  isAwaited,
  isInfectionSettled,
} from './infectionResult';
import {askForTimeZero} from './operations';
import {sepsisPages} from './pages';

const OTHER_CAUSES = [
  'Acute Myocardial Infarction',
  'Acute Pulmonary Embolism',
  'Adrenal Insufficiency',
  'Anaphylaxis',
  'Aspiration',
  'Autoimmune disease with exacerbation',
  'Burns',
  'Cardiogenic Shock',
  'DKA',
  'Drug Overdose',
  'Hemorrhagic Shock',
  'Neurogenic Shock/Stroke',
  'Pancreatitis',
  'Peri-Operative Period',
  'Systemic Vasculitis',
  'Trauma',
];

function OtherCauses() {
  return (
    <>
      <SubTitleText text="Common Causes of Non-Infectious SIRS" isBold />
      <View role="list" style={styles.causes}>
        {OTHER_CAUSES.map((cause) => (
          <Text key={cause} role="listitem" style={styles.cause}>
            {cause}
          </Text>
        ))}
      </View>
    </>
  );
}

/** The bar above sets it. */
const MissingTimeZero = () => (
  <Text role="alert" style={styles.missing}>
    Time Zero Not Set. Please set Time Zero to continue.
  </Text>
);

const TIME_ZERO = {text: 'Time Zero', leads: () => dispatch(askForTimeZero())};

function InfectionFound() {
  const isOther = useSelector(({scenario}) => hasNoInfection(scenario));
  return isOther ? (
    <Result text="Patient has Non-Infectious SIRS" />
  ) : (
    <Result isWarning text="Patient has Sepsis" />
  );
}

/**
 * Returns a component, so isFed is fixed when the page is built. Both selectors run before the
 * early return because hooks must be called in the same order on each render.
 */
const introOf = (isFed: boolean) =>
  function Intro() {
    const isOther = useSelector(({scenario}) => hasNoInfection(scenario));
    const hasTimeZero = useSelector(({scenario}) => Boolean(timeZeroOf(scenario)));
    if (isOther) return <OtherCauses />;
    return isFed && !hasTimeZero ? <MissingTimeZero /> : null;
  };

export const infectionPages = sepsisPages({
  InfectionResult: (isFed) => ({
    above: InfectionFound,
    intro: introOf(isFed),
    step: Steps.INFECTION,
    // Page 1 is the second page, as pageIndex counts from 0. The features come from the store at
    // the time of the call, since the event doesn't hold them.
    asks: (question, event) =>
      question.type !== 'FreeText' &&
      isOnPage(1, question) &&
      !(isFed && question.name === 'TimeZeroTimer') &&
      asksAfterInfection(question, event, getState().user.FeatureAccess),
    awaits: isAwaited,
    inputs: () => ({doShowSelf: true}),
    takes: answerInfectionResult,
    isReady: ({scenario}) => isInfectionSettled(scenario),
    // Names time zero alone. A lactate that is still open makes isReady false and is marked
    // through awaits.
    missing: ({scenario}) => (isFed && !timeZeroOf(scenario) ? TIME_ZERO : undefined),
    back: 'HasSirs',
    leadsTo: afterInfection,
  }),
});

const styles = createStyles({
  causes: {gap: Space.s},
  cause: {...Type.body, color: Colors.navigationBackground},
  missing: {...Type.body, fontWeight: '700', color: Colors.redBackground},
});
