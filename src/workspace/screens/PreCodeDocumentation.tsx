/*
 * Shows a list of questions as buttons, with the entries already made for that section underneath.
 * Pressing a button stores the question's position in the list, and that number alone decides
 * whether the editor is open over the page. The editor closes by calling back, which sets the
 * number to -1 again. DONE goes on to the document.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {getReadOnly} from '@/core/owner';
import {navigate} from '@/core/runtime';
import {ScenarioFooter} from '@/frame/ScenarioFooter';
import {ScenarioHeader} from '@/frame/ScenarioHeader';
import {createStyles} from '@/platform/sizes';
import {DocumentTexts} from '@/scenariomodel/constants';
import {PREDOC_QUESTION_SHORT_LABELS} from '@/scenariomodel/keys';
import type {NavigationTarget} from '@/shell/routes';
import {Button} from '@/ui/Button';
import {FadeIn} from '@/ui/FadeIn';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {ScrollPage} from '@/ui/ScrollPage';
import {Space} from '@/ui/theme';
import {PageTitle} from '@/ui/titles';
import {useSelector} from '@/ui/useSelector';

import {earlierQuestions} from '../beforeCode/earlierQuestions';
import {PreDocInterventionEditor} from '../beforeCode/PreDocInterventionEditor';
import {SectionEntries} from '../document/SectionEntries';
import {useCommentBar} from '../document/useCommentBar';

/** What was done before the app was in use. It only documents: a code that runs meanwhile goes on as it is. */
export function PreCodeDocumentation({lastPage}: {lastPage?: NavigationTarget}) {
  // The editor is told a position in this list, not an id, so the order of the list has to hold
  // while a question is selected.
  const questions = useSelector(earlierQuestions);
  const isReadOnly = useSelector(getReadOnly);
  // -1 stands for no question. The first question is 0, so the editor is opened on >= 0; a plain
  // truthiness test would skip that question.
  const [selected, setSelected] = useState(-1);
  const {onAction, commentBar} = useCommentBar();
  // from the document, the tab of the running code leads back to the code
  const codePage = lastPage === 'DocumentView' ? undefined : lastPage;
  // The page itself does not scroll, the ScrollPage inside does. That keeps the comment bar, its
  // sibling, in place while the entries move.
  return (
    <Page
      ground="#EFF4F7"
      scrolls={false}
      header={<ScenarioHeader lastPage={lastPage} />}
      strip={null}
      footer={<ScenarioFooter lastPage={codePage} />}
    >
      <View style={styles.place}>
        <ScrollPage>
          <FadeIn style={[ScreenStyles.wrapper, styles.content]}>
            <PageTitle titleText="Add Interventions" />
            <View style={styles.questions}>
              {questions.map(({id, text}, place) => (
                <Button
                  key={id}
                  kind="quiet"
                  text={PREDOC_QUESTION_SHORT_LABELS[id] ?? text ?? ''}
                  disabled={isReadOnly}
                  style={styles.question}
                  onPress={() => setSelected(place)}
                />
              ))}
            </View>
            <SectionEntries title={DocumentTexts.EARLIER_TEXT} empty="No Data Present" onAction={onAction} />
            <Button text="DONE" style={styles.done} onPress={() => navigate('DocumentView')} />
          </FadeIn>
        </ScrollPage>
        {commentBar}
      </View>
      {selected >= 0 && (
        <PreDocInterventionEditor
          selectedQuestionIndex={selected}
          editIndex={-1}
          onComplete={() => setSelected(-1)}
        />
      )}
    </Page>
  );
}

/**
 * Two questions of 48% fill a row, and space-between turns the remaining 4% into the gap between
 * them.
 */
const styles = createStyles({
  place: {flex: 1},
  // the comment bar lies over the last rows
  content: {gap: Space.l, paddingTop: Space.l, paddingBottom: 72},
  questions: {flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: Space.m},
  question: {width: '48%', paddingHorizontal: Space.xs},
  done: {alignSelf: 'flex-end', minWidth: 120},
});
