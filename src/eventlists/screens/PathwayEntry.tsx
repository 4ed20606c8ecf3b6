/*
 * Offers one tile for each care type and starts an event of the type that is pressed. The tiles
 * come from careTypes, and whether a type has steps decides the way: with steps the patient is
 * asked for first, without them the event is created at once. Both ways prepare the store before
 * they navigate.
 */
import {Image, View} from 'react-native';

import {setDocumentLastPage, setLastActivePage} from '@/core/app/setters';
import {Logger} from '@/core/logger';
import {openSelectedNotice} from '@/core/notices/operations';
import {dispatch, getState, navigate} from '@/core/runtime';
import {createStyles, useWindow} from '@/platform/sizes';
import {noPatient} from '@/scenariomodel/constants';
import {setNewScenarioType} from '@/scenariomodel/events/setters';
import {create} from '@/scenariomodel/scenario/lifecycle';
import {resetScenario} from '@/scenariomodel/scenario/setters';
import type {NavigationTarget} from '@/shell/routes';
import {HeaderBar} from '@/ui/HeaderBar';
import {asTitle} from '@/ui/headings';
import {MainFooter} from '@/ui/MainFooter';
import {Page} from '@/ui/Page';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSideways} from '@/ui/useLowWindow';
import {useOnEntry} from '@/ui/useOnEntry';

import {careTypes, type CareType} from '../careTypes';

/** Where every event begins. */
export function PathwayEntry() {
  const isSideways = useSideways();
  useOnEntry(() => dispatch(openSelectedNotice())); // one that was tapped before the app could show it
  return (
    <Page
      fadesIn
      header={<HeaderBar showLogo />}
      footer={<MainFooter isPathwaysActive />}
      style={[styles.content, isSideways && styles.wide]}
    >
      <Text {...asTitle} style={styles.heading}>
        Start a New Event
      </Text>
      <View style={styles.tiles}>
        {careTypes.map((careType) => (
          <Tile key={careType.id} {...careType} />
        ))}
      </View>
    </Page>
  );
}

function Tile({id, startLabel, icon, steps}: CareType) {
  const isSideways = useSideways();
  const {width} = useWindow();
  // Upright, only a window narrower than 390 gets the smaller label; sideways it is always used,
  // and below a width of 700 the tight one is laid over it. The later style in the array wins, so
  // the order there matters.
  const isNarrow = isSideways || Metrics.windowWidth < 390;
  return (
    <Touchable
      aria-label={startLabel}
      testID={`StartScenario${id}`}
      onPress={() => startScenario(id, steps)}
      style={[styles.tile, isSideways && styles.inOneRow]}
    >
      <Image source={icon} style={styles.icon} />
      <Text
        style={[styles.label, isNarrow && styles.smallLabel, isSideways && width < 700 && styles.tightLabel]}
      >
        {startLabel}
      </Text>
    </Touchable>
  );
}

function startScenario(careType: number, steps?: NavigationTarget): void {
  // Both remembered pages belong to whatever was open before and must not lead out of the new
  // event.
  dispatch(setDocumentLastPage(null));
  dispatch(setLastActivePage(null));
  dispatch(setNewScenarioType(careType));
  if (steps) {
    // The patient form reads the patient from the scenario in the store, so the former event has
    // to be gone before that page opens. Nothing is created here; the type and the page to go on
    // to travel with the route.
    dispatch(resetScenario());
    navigate('PatientInfo', {careScenarioID: careType, goToPage: steps});
  } else {
    // Nobody is asked for a patient first: the event begins with noPatient and belongs to the user
    // at hand. It is created before the page that shows it is opened.
    dispatch(create({typeId: careType, ownerId: getState().user.UserId, patient: noPatient}));
    navigate('CBPathway');
    Logger.logDebug('Resuscitation Event Started');
  }
}

/**
 * Two tiles of 47% take 94% of a row and leave the rest for the gap. Sideways, five of 18% take
 * 90%, with a tenth left for four gaps; a sixth would need 108% and wrap.
 */
const styles = createStyles({
  content: {justifyContent: 'center', gap: Space.l},
  wide: {maxWidth: '100%'},
  heading: {...Type.title, textAlign: 'center', color: Colors.navigationBackground},
  tiles: {flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: Space.m},
  tile: {
    width: '47%',
    minHeight: 148,
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space.s,
    padding: Space.s,
    borderRadius: 8,
    backgroundColor: Colors.pathwayDark,
  },
  inOneRow: {width: '18%', paddingHorizontal: Space.xs},
  icon: {width: 72, height: 72, resizeMode: 'contain'},
  label: {...Type.heading, textAlign: 'center', color: Colors.white},
  smallLabel: {...Type.body, fontWeight: '600'},
  tightLabel: Type.note,
});
