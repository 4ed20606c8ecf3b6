/*
 * Draws the pathway tabs for sepsis and adds Refresh while the app is connected and the event is
 * active. A press on it dispatches `getEmrPatient`; the loading flag in the store then both blocks
 * a second request and turns the icon into a wheel.
 */
import {Image} from 'react-native';

import {dispatch, getState, navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {getEmrPatient} from '@/scenariomodel/emr/operations';
import {Icon} from '@/ui/icons/Icon';
import {Images} from '@/ui/images';
import {Colors} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {FooterTab, type WorkingTabs} from './FooterTab';
import {PathwayFooter} from './PathwayFooter';

type SepsisEmrFooterProps = Pick<WorkingTabs, 'isActiveActive' | 'isDocumentActive' | 'isShareActive'>;

/** The tabs of a sepsis event that the medical record feeds: its values can be fetched anew. */
export function SepsisEmrFooter(active: SepsisEmrFooterProps) {
  const canRefresh = useSelector(({app, scenario}) => app.connected && scenario.status === 'active');
  return (
    <PathwayFooter
      {...active}
      typeText="Sepsis"
      onPressActive={() => navigate('SepsisStepsEMR')}
      onPressDocument={() => navigate('DocumentView')}
      onPressShare={() => navigate('Invite')}
    >
      {canRefresh && <FooterTab underlined label="Refresh" icon={<RefreshIcon />} onPress={refresh} />}
    </PathwayFooter>
  );
}

function refresh(): void {
  // The flag is read at the press, so pressing again during a load starts nothing.
  if (!getState().emr.loadingPatient) dispatch(getEmrPatient());
}

/**
 * It selects the loading flag itself, so a change of the flag doesn't make the whole footer draw
 * anew.
 */
function RefreshIcon() {
  const isLoading = useSelector((state) => state.emr.loadingPatient);
  if (isLoading) return <Image source={Images.spinLoaderBlue} style={styles.wheel} />;
  return <Icon name="cloud-download" size={22} color={Colors.navyBlue} />;
}

const styles = createStyles({wheel: {width: 22, height: 22}});
