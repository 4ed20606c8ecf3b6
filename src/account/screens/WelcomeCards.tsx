import {useState} from 'react';
import {Image, ScrollView, StyleSheet, View, type LayoutChangeEvent} from 'react-native';

import {Images} from '@/ui/images';
import {Text} from '@/ui/Text';
import {Colors, Metrics} from '@/ui/theme';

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
  const [{width, height}, setSize] = useState({width: Metrics.windowWidth, height: 0});
  const [shown, setShown] = useState(0);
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
          <View key={title} style={[styles.card, {width, height, backgroundColor: color}]}>
            <Image source={image} style={styles.picture} />
            <Text role="heading" style={styles.title}>
              {title}
            </Text>
            <Text style={styles.body}>{body}</Text>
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

const {isWide, windowWidth, windowHeight} = Metrics;
const isSmall = windowWidth < 350 || windowHeight < 600;

const styles = StyleSheet.create({
  pager: {flex: 1},
  card: {alignItems: 'center', justifyContent: 'center', paddingHorizontal: 24, paddingBottom: 50},
  picture: {
    width: isWide ? 450 : isSmall ? 200 : 300,
    height: isWide ? 360 : isSmall ? 160 : 240,
    resizeMode: 'contain',
  },
  title: {
    maxWidth: Metrics.columnWidth,
    marginVertical: isSmall ? 10 : 20,
    fontSize: isWide ? 32 : isSmall ? 22 : 26,
    fontWeight: '700',
    textAlign: 'center',
    color: Colors.black,
  },
  body: {
    maxWidth: Metrics.columnWidth,
    fontSize: isWide ? 22 : isSmall ? 16 : 18,
    lineHeight: isWide ? 30 : isSmall ? 21 : 25,
    textAlign: 'center',
    color: Colors.black,
  },
  dots: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 20,
    flexDirection: 'row',
    justifyContent: 'center',
    gap: 10,
  },
  dot: {width: 10, height: 10, borderRadius: 5, backgroundColor: 'rgba(0, 0, 0, 0.25)'},
  current: {backgroundColor: 'rgba(255, 255, 255, 0.95)'},
});
