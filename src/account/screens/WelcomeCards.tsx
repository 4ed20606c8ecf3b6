/*
 * Shows a row of full-size cards that is swiped sideways, with a dot for each card at the lower
 * edge. The pager measures itself, and that size is given to the cards, so that one card fills one
 * page. The scroll position divided by the same width tells which dot to light. In a low window
 * the picture stands beside the text instead of above it.
 */
import {useState} from 'react';
import {Image, ScrollView, View, type LayoutChangeEvent} from 'react-native';

import {createStyles, enlarged} from '@/platform/sizes';
import {asTitle} from '@/ui/headings';
import {Images} from '@/ui/images';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {useLowWindow} from '@/ui/useLowWindow';

/**
 * The order here is the order of both the cards and the dots. The titles also serve as React keys
 * in both lists, so two cards must not share one. A card added here gets its dot without further
 * changes.
 */
const CARDS = [
  {
    color: Colors.welcomeFirstBg,
    image: Images.welcomeOne,
    title: 'Expert Guidance, Better Outcomes',
    body: 'Actionable, evidence-based protocols provide step-by-step guidance through time-sensitive, high-mortality events at the point-of-care.',
  },
  {
    color: Colors.welcomeTimerBg,
    image: Images.welcomeThree,
    title: 'Timers and Timelines Keep You on Task',
    body: 'Accurate timekeeping and delivery of care at specific intervals helps reduce anxiety and potential for medical error.',
  },
  {
    color: Colors.welcomeTeamBg,
    image: Images.welcomeTwo,
    title: 'Coordinate Care with Your Team',
    body: 'Care teams can manage and orchestrate care for patients while ensuring compliance measures are met, coordinate transfers with EMS and transfer hospitals.',
  },
  {
    color: Colors.welcomeAlertsBg,
    image: Images.welcomeFour,
    title: 'Push Notifications and In-App Alerts',
    body: 'Stay informed and ensure compliance measures are met; receive alerts when team members transfer ownership or invite you to an event.',
  },
  {
    color: Colors.welcomeDocBg,
    image: Images.welcomeFive,
    title: 'Real-Time Documentation ',
    body: 'Steps of care are automatically recorded and time-stamped; documentation can be shared and transferred with your patient.',
  },
];

/** What the app does, one card at a time. */
export function WelcomeCards() {
  // Until the first layout is reported, the width is taken from the window and the height is 0.
  // onLayout then supplies the real size, and does so again when the pager changes, for instance
  // on turning the phone.
  const [{width, height}, setSize] = useState({width: enlarged(Metrics.windowWidth), height: 0});
  const isLow = useLowWindow();
  // Index of the card nearest to the scroll position. At a width of 400, an offset of 190 gives
  // 0.475 and rounds to 0, while 210 gives 0.525 and rounds to 1, so the dot changes about halfway
  // through a swipe.
  const [shown, setShown] = useState(0);
  // onLayout belongs on this outer view: it sets the size of the cards inside, and measuring the
  // scrolled content instead would make the size depend on itself. The dots are hidden from screen
  // readers, as they add nothing to the titles.
  return (
    <View style={styles.pager} onLayout={({nativeEvent}: LayoutChangeEvent) => setSize(nativeEvent.layout)}>
      <ScrollView
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={50}
        onScroll={({nativeEvent}) => setShown(Math.round(nativeEvent.contentOffset.x / width))}
        testID="welcomeCards"
      >
        {CARDS.map(({color, image, title, body}) => (
          <View
            key={title}
            style={[styles.card, isLow && styles.sideways, {width, height, backgroundColor: color}]}
          >
            <Image source={image} style={styles.picture} />
            <View style={styles.texts}>
              <Text {...asTitle} style={styles.title}>
                {title}
              </Text>
              <Text style={styles.body}>{body}</Text>
            </View>
          </View>
        ))}
      </ScrollView>
      <View style={styles.dots} aria-hidden>
        {CARDS.map(({title}, place) => (
          <View key={title} style={[styles.dot, place === shown && styles.current]} />
        ))}
      </View>
    </View>
  );
}

/**
 * The dots lie over the cards and take no room of their own; the card's larger bottom padding
 * keeps its content above them. Picture and texts may both shrink, so a small screen squeezes them
 * before they overflow. In the low layout, sideways stands after card in the style list and so
 * replaces its gap.
 */
const styles = createStyles({
  pager: {flex: 1},
  card: {alignItems: 'center', justifyContent: 'center', gap: Space.l, padding: Space.xl, paddingBottom: 56},
  sideways: {flexDirection: 'row', gap: Space.xxl},
  picture: {
    flexShrink: 1,
    width: 300,
    maxWidth: '100%',
    height: 240,
    resizeMode: 'contain',
  },
  texts: {flexShrink: 1, maxWidth: Metrics.columnWidth, gap: Space.m},
  title: {...Type.title, fontWeight: '700', textAlign: 'center', color: Colors.black},
  body: {...Type.body, textAlign: 'center', color: Colors.black},
  dots: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: Space.xl,
    flexDirection: 'row',
    justifyContent: 'center',
    gap: Space.s,
  },
  dot: {width: 8, height: 8, borderRadius: 4, backgroundColor: 'rgba(0, 0, 0, 0.25)'},
  current: {backgroundColor: 'rgba(255, 255, 255, 0.95)'},
});
