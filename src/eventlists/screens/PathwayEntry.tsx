import {Image, Pressable, StyleSheet, View, type ImageSourcePropType} from 'react-native';

import {Logger} from '@/core/logger';
import {getState, navigate, operations} from '@/core/runtime';
import {CareScenarioIds, noPatient} from '@/scenariomodel/constants';
import type {NavigationTarget} from '@/shell/routes';
import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {HeaderBar} from '@/ui/HeaderBar';
import {Images} from '@/ui/images';
import {MAIN_FOOTER_HEIGHT, MainFooter} from '@/ui/MainFooter';
import {ScrollPage} from '@/ui/ScrollPage';
import {Text} from '@/ui/Text';
import {Colors, Metrics} from '@/ui/theme';
import {useOnEntry} from '@/ui/useOnEntry';

interface CareType {
  id: number;
  label: string;
  icon: ImageSourcePropType;
  /** What follows the patient's details. A code starts without them. */
  steps?: NavigationTarget;
}

const CARE_TYPES: readonly CareType[] = [
  {id: CareScenarioIds.SEPSISID, label: 'Sepsis', icon: Images.sepsisIcon, steps: 'SepsisSteps'},
  {id: CareScenarioIds.STROKEID, label: 'Stroke', icon: Images.strokeIcon, steps: 'StrokeSteps'},
  {id: CareScenarioIds.CODEBLUEID, label: 'Resuscitation', icon: Images.codeblueIcon},
  {
    id: CareScenarioIds.HEARTATTACKID,
    label: 'Heart Attack',
    icon: Images.heartattackIcon,
    steps: 'HeartAttackSteps',
  },
  {
    id: CareScenarioIds.SEPSISEMRID,
    label: 'Sepsis EMR',
    icon: Images.sepsisIcon,
    steps: 'SepsisStepsEMR',
  },
];

/** Where every event begins. */
export function PathwayEntry() {
  useOnEntry(() => operations().openSelectedNotice()); // one that was tapped before the app could show it
  return (
    <View style={styles.page}>
      <HeaderBar showLogo />
      <ConnectionBanner />
      <ScrollPage style={styles.content}>
        <View style={styles.column}>
          <Text role="heading" style={styles.heading}>
            Start a New Event
          </Text>
          <View style={styles.tiles}>
            {CARE_TYPES.map((careType) => (
              <Tile key={careType.id} {...careType} />
            ))}
          </View>
        </View>
      </ScrollPage>
      <MainFooter isPathwaysActive />
    </View>
  );
}

function Tile({id, label, icon, steps}: CareType) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      testID={`StartScenario${id}`}
      onPress={() => startScenario(id, steps)}
      style={({pressed}) => [styles.tile, pressed && styles.pressed]}
    >
      <Image source={icon} style={styles.icon} />
      <Text style={styles.label}>{label}</Text>
    </Pressable>
  );
}

function startScenario(careType: number, steps?: NavigationTarget): void {
  operations().setDocumentLastPage(null);
  operations().setLastActivePage(null);
  operations().setNewScenarioType(careType);
  if (steps) {
    operations().resetScenario();
    navigate('PatientInfo', {careScenarioID: careType, goToPage: steps});
  } else {
    operations().create(careType, '', '', '', getState().user.UserId, noPatient);
    navigate('CBPathway');
    Logger.logDebug('Resuscitation Event Started');
  }
}

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: Colors.lightGrey},
  content: {justifyContent: 'center', paddingBottom: MAIN_FOOTER_HEIGHT},
  column: {width: '100%', maxWidth: 600, alignSelf: 'center', padding: 15},
  heading: {
    marginBottom: 20,
    fontSize: Metrics.isWide ? 32 : 26,
    fontWeight: '600',
    textAlign: 'center',
    color: Colors.navigationBackground,
  },
  tiles: {flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 15},
  tile: {
    width: '47%',
    minHeight: 150,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    padding: 10,
    borderRadius: 8,
    backgroundColor: Colors.pathwayDark,
  },
  pressed: {opacity: 0.7},
  icon: {width: 72, height: 72, resizeMode: 'contain'},
  label: {
    fontSize: Metrics.windowWidth < 350 ? 17 : 20,
    fontWeight: '600',
    textAlign: 'center',
    color: Colors.white,
  },
});
