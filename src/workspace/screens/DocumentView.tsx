/*
 * Shows the document of the open event between header and footer, with one component for a code
 * and another for the remaining event types. Whether the mail form is visible is state of this
 * screen: the document of the other types and the form itself both change it through setMailing.
 * The form gets its content from readDocument.
 */
import {leadsCode} from '@/core/codeHere';
import {useState} from 'react';
import {View} from 'react-native';

import {getState} from '@/core/runtime';
import {askForLostPulse, lostPulseMode} from '@/frame/askForLostPulse';
import {LostPulseButton} from '@/frame/CodeActionButton';
import {ScenarioFooter} from '@/frame/ScenarioFooter';
import {ScenarioHeader} from '@/frame/ScenarioHeader';
import {useKeyboardCrowdsFooter} from '@/platform/keyboard';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {readableDocument} from '@/scenariomodel/document/sharing';
import type {NavigationTarget} from '@/shell/routes';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {useSelector} from '@/ui/useSelector';

import {NewEventDocument} from '../document/NewEventDocument';
import {EmailDocumentModal} from '../mail/EmailDocumentModal';
import {EventDocumentView} from '../pathway/EventDocumentView';
import {useFollowing} from './useFollowing';

interface DocumentViewProps {
  /** The working screen that the user came from. */
  lastPage?: NavigationTarget;
  /** Begins with the form that sends the document. */
  emailDocumentModalVisible?: boolean;
}

/** What was documented in the open event, for those who work on it and those who watch. */
export function DocumentView({lastPage, emailDocumentModalVisible = false}: DocumentViewProps) {
  const isCode = useSelector((state) => state.scenario.typeId === CareScenarioIds.CODEBLUEID);
  // Undefined for those who don't lead the code, and the button is then left out. It is compared
  // with undefined below, so a mode that is merely falsy would still show the button.
  const pulseMode = useSelector((state) => (leadsCode(state) ? lostPulseMode(state) : undefined));
  const isCrowded = useKeyboardCrowdsFooter();
  const lastUpdated = useFollowing();
  // The prop gives only the starting value; changing it on a mounted screen doesn't open the form
  // again.
  const [isMailing, setMailing] = useState(emailDocumentModalVisible);
  return (
    <Page
      ground="#EFF4F7"
      scrolls={false}
      header={<ScenarioHeader lastPage={lastPage} />}
      strip={null}
      pad={
        pulseMode !== undefined &&
        !isCrowded && (
          <View style={ScreenStyles.footer}>
            <LostPulseButton onPress={() => askForLostPulse(pulseMode)} />
          </View>
        )
      }
      footer={<ScenarioFooter lastPage={lastPage} />}
    >
      {isCode ? (
        <NewEventDocument lastUpdated={lastUpdated} />
      ) : (
        <EventDocumentView
          lastUpdated={lastUpdated}
          lastPage={lastPage}
          setEmailDocumentModalVisible={setMailing}
        />
      )}
      <EmailDocumentModal visible={isMailing} readDocument={readDocument} onCancel={setMailing} />
    </Page>
  );
}

/** A code is mailed from its menu. */
function readDocument() {
  // Reads the state at the time of the call, so the form gets the answers as they are then, not as
  // they were at some render.
  const {scenario} = getState();
  return scenario.typeId === CareScenarioIds.CODEBLUEID ? [] : readableDocument(scenario);
}
