/*
 * Draws the Events, Document and Team tabs for a viewer, with the open tab and the press handlers
 * handed in by the parent. It keeps no state of its own: the marked tab follows activeIndex alone,
 * so a press moves the mark only once the parent passes another index.
 */
import {memo} from 'react';

import {useKeyboardCrowdsFooter} from '@/platform/keyboard';
import {hasHospital} from '@/scenariomodel/teams/people';
import {Icon} from '@/ui/icons/Icon';
import {FooterDocActiveIcon, FooterDocIcon, FooterTeamActiveIcon, FooterTeamIcon} from '@/ui/icons/SvgIcons';
import {Colors} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {FooterTab, FooterTabs} from './FooterTab';

interface EventFooterTabsProps {
  firstTabOnPress: () => unknown;
  secondTabOnPress: () => unknown;
  thirdTabOnPress: () => unknown;
  /** 1 "Events", 2 "Document", 3 "Team". */
  activeIndex?: 1 | 2 | 3;
}

/** The tabs of somebody who only looks at an event. */
export const EventFooterTabs = memo(function EventFooterTabs({
  firstTabOnPress,
  secondTabOnPress,
  thirdTabOnPress,
  activeIndex = 1,
}: EventFooterTabsProps) {
  // Without a team the third tab is left out, and an activeIndex of 3 then marks no tab.
  const hasTeam = useSelector(hasHospital);
  const isCrowded = useKeyboardCrowdsFooter();
  if (isCrowded) return null;
  // Only the first icon takes a colour; the other two tabs swap in a separate active icon instead.
  const colour = activeIndex === 1 ? Colors.lightBlue : Colors.navyBlue;
  return (
    <FooterTabs>
      <FooterTab
        underlined
        label="Events"
        icon={<Icon name="ios-photos" size={26} color={colour} />}
        active={activeIndex === 1}
        onPress={firstTabOnPress}
      />
      <FooterTab
        underlined
        label="Document"
        icon={activeIndex === 2 ? <FooterDocActiveIcon /> : <FooterDocIcon />}
        active={activeIndex === 2}
        onPress={secondTabOnPress}
      />
      {hasTeam && (
        <FooterTab
          underlined
          label="Team"
          icon={activeIndex === 3 ? <FooterTeamActiveIcon /> : <FooterTeamIcon />}
          active={activeIndex === 3}
          onPress={thirdTabOnPress}
        />
      )}
    </FooterTabs>
  );
});
