/*
 * Draws the tab row at the bottom of a running code and swaps it for a comment bar while the user
 * writes. One local flag decides which of the two is seen; a second keeps the height of the bar
 * for a moment after it closes. The comment bar stays mounted throughout and is only told whether
 * to display, so its text outlives a closing. A finished comment goes from the bar to the store,
 * while the tab presses go to the handlers that the host passes in.
 */
import {useEffect, useState} from 'react';
import {View} from 'react-native';

import {ScenarioSelectors} from '@/core/selectors';
import {dispatch} from '@/core/runtime';
import {useKeyboardCrowdsFooter} from '@/platform/keyboard';
import {afterMoment} from '@/platform/moment';
import {createStyles} from '@/platform/sizes';
import {CodeBlueModes, ScenarioKeys} from '@/scenariomodel/keys';
import {addComments, updateCustom} from '@/scenariomodel/scenario/answering';
import {handoffHere} from '@/scenariomodel/teams/handoff';
import {modeOf} from '@/scenariomodel/utils';
import {
  FooterCBActiveIcon,
  FooterCBIcon,
  FooterCommentIcon,
  FooterDocActiveIcon,
  FooterDocIcon,
  FooterTeamActiveIcon,
  FooterTeamIcon,
} from '@/ui/icons/SvgIcons';
import {useSelector} from '@/ui/useSelector';

import {COMMENT_BAR_HEIGHT, CommentInput, type WrittenComment} from './CommentInput';
import {FooterTab, FooterTabs, TabFace, type WorkingTabs} from './FooterTab';
import {HandoffBlink} from './HandoffBlink';

const modeLabels: Record<number, string> = {
  [CodeBlueModes.MODE_RESP_ARREST]: 'Unstable',
  [CodeBlueModes.MODE_ROSC]: 'Post-Resusc',
};

/** The tabs of a running code, and the line for a quick comment. */
export function CodeBlueFooter({
  onPressActive,
  onPressDocument,
  onPressShare,
  isActiveActive = true,
  isDocumentActive = false,
  isShareActive = false,
}: WorkingTabs) {
  // Only two modes have a label of their own; any other mode, MODE_CB among them, falls back to
  // "Resuscitation".
  const modeLabel = useSelector((state) => modeLabels[modeOf(state.scenario)] ?? 'Resuscitation');
  const isFinished = useSelector(ScenarioSelectors.getFinishedCB);
  const isSignedIn = useSelector((state) => state.user.UserLoggedIn);
  // Both must hold: somebody has requested the handoff, and handoffHere answers 'give' for this
  // device's state. It only leads to blinking while the Team tab isn't the active one.
  const isAskedFor = useSelector(
    (state) => state.socket.handoffRequesters.length > 0 && handoffHere(state) === 'give',
  );
  const [isCommenting, setCommenting] = useState(false);
  const [isRaised, setRaised] = useState(false);
  const isCrowded = useKeyboardCrowdsFooter();

  // other screens keep their tabs while this is typed into; also who leaves the screen has closed it
  useEffect(() => {
    // The cleanup runs when commenting stops and also on unmount, so the shared flag can't stay
    // true after the footer is gone. While nobody is commenting, nothing is dispatched.
    if (!isCommenting) return;
    dispatch(updateCustom(ScenarioKeys.CB_COMMENTS_OPEN, true));
    return () => dispatch(updateCustom(ScenarioKeys.CB_COMMENTS_OPEN, false));
  }, [isCommenting]);

  /** The page comes down only when the press that has closed the bar is over: its button must not move away. */
  const close = () => {
    // Both flags change in one go, so the tabs return inside a container that still has the height
    // of the bar. Calling this twice does no harm, which matters because the bar can report a
    // close from its button and from the loss of focus.
    setCommenting(false);
    setRaised(true);
    afterMoment(() => setRaised(false));
  };

  const teamIcon = isSignedIn && isShareActive ? <FooterTeamActiveIcon /> : <FooterTeamIcon />;
  const team = <TabFace icon={teamIcon} label="Team" active={isShareActive} />;
  return (
    <View style={(isCommenting || isRaised) && !isCrowded && styles.raised}>
      {!isCommenting && !isCrowded && (
        <FooterTabs>
          <FooterTab
            label={modeLabel}
            icon={isActiveActive ? <FooterCBActiveIcon /> : <FooterCBIcon />}
            active={isActiveActive && !isFinished}
            onPress={onPressActive}
          />
          <FooterTab
            label="Document"
            icon={isDocumentActive ? <FooterDocActiveIcon /> : <FooterDocIcon />}
            active={isDocumentActive}
            onPress={onPressDocument}
          />
          <FooterTab label="Comment" icon={<FooterCommentIcon />} onPress={() => setCommenting(true)} />
          <FooterTab label="Team" icon={teamIcon} active={isShareActive} onPress={onPressShare}>
            {isAskedFor && !isShareActive ? <HandoffBlink>{team}</HandoffBlink> : team}
          </FooterTab>
        </FooterTabs>
      )}
      <CommentInput place="code" display={isCommenting} onSubmit={addComment} onBlur={close} />
    </View>
  );
}

const styles = createStyles({
  // nothing that the team presses next stands behind the bar
  raised: {minHeight: COMMENT_BAR_HEIGHT, justifyContent: 'flex-end'},
});

/**
 * Dates are stored as ISO text, so the time is converted here and the rest of the comment passes
 * through unchanged. It returns undefined, not false, which the bar takes as saved: it then closes
 * and empties itself.
 */
const addComment = ({time, ...comment}: WrittenComment): void =>
  void dispatch(addComments({...comment, time: time.toISOString()}));
