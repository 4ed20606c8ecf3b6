/*
 * Builds the tab bar of a pathway: steps, document and, where hasHospital holds, team, with the
 * caller's further tabs at the end. The local Tab chooses the colour of the icon and leaves the
 * rest to FooterTab.
 */
import type {ReactNode} from 'react';

import {hasHospital} from '@/scenariomodel/teams/people';
import {Icon, type IconName} from '@/ui/icons/Icon';
import {Colors} from '@/ui/theme';
import {UnderKeyboard} from '@/ui/UnderKeyboard';
import {useSelector} from '@/ui/useSelector';

import {FooterTab, FooterTabs, type WorkingTabs} from './FooterTab';

/**
 * The three flags don't exclude each other, and isActiveActive is true when left out. A caller
 * that opens another tab must pass it as false, or two tabs look open.
 */
interface PathwayFooterProps extends WorkingTabs {
  /** Names the first tab, which leads to the steps. */
  typeText?: string;
  /** Further tabs. */
  children?: ReactNode;
}

/** The tabs of a pathway that the user works on. */
export function PathwayFooter({
  onPressActive,
  onPressDocument,
  onPressShare,
  isActiveActive = true,
  isDocumentActive = false,
  isShareActive = false,
  typeText = 'ACTIVE',
  children,
}: PathwayFooterProps) {
  const hasTeam = useSelector(hasHospital);
  return (
    <UnderKeyboard>
      <FooterTabs low>
        <Tab id="FooterSteps" label={typeText} icon="list" active={isActiveActive} onPress={onPressActive} />
        <Tab
          id="FooterDocument"
          label="Document"
          icon="document-text"
          active={isDocumentActive}
          onPress={onPressDocument}
        />
        {hasTeam && (
          <Tab id="FooterInvite" label="Team" icon="people" active={isShareActive} onPress={onPressShare} />
        )}
        {children}
      </FooterTabs>
    </UnderKeyboard>
  );
}

/**
 * The ID is given apart from the label, so FooterSteps stays the same whatever typeText says.
 */
interface TabProps {
  id: string;
  label: string;
  icon: IconName;
  active: boolean;
  onPress: () => unknown;
}

const Tab = ({id, label, icon, active, onPress}: TabProps) => (
  <FooterTab
    underlined
    testID={id}
    label={label}
    icon={<Icon name={icon} size={22} color={active ? Colors.lightBlue : Colors.navyBlue} />}
    active={active}
    onPress={onPress}
  />
);
