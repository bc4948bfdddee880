/*
 * Draws three arcs around one middle and turns them together for as long as the component is
 * mounted. A single animated value runs from 0 to 1 and is mapped to an angle for the view around
 * the drawing, so React needn't render again for each frame.
 */
import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { nativeDriver } from '../overlay/motion';
import { space } from '../theme';

const TURN_MS = 2000;
/**
 * Equal to the side of the `viewBox`, so the radii are in layout units. The largest circle reaches
 * 44 + 1.5 = 45.5 from the middle, within the 48 there are.
 */
const SIZE = 96;

/** Turning circles, which show that something is being searched. */
export function RotatingCircles() {
  // Made once by the initialiser and kept, because a new value would make the effect below start
  // again.
  const [turn] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const turning = Animated.loop(
      Animated.timing(turn, { toValue: 1, duration: TURN_MS, easing: Easing.linear, useNativeDriver: nativeDriver }),
    );
    turning.start();
    // The loop has no end of its own, so it must be stopped on unmount.
    return () => turning.stop();
  }, [turn]);
  // Both ends look the same, so the jump from 1 back to 0 isn't seen.
  const rotate = turn.interpolate({ inputRange: [0, 1], outputRange: ['0deg', '360deg'] });
  return (
    <View role="status" aria-label={I18n.t('Common.loading')} style={styles.space}>
      <Animated.View style={{ transform: [{ rotate }] }}>
        <Svg width={SIZE} height={SIZE} viewBox="0 0 96 96" fill="none">
          {[44, 30, 16].map((radius, index) => (
            <Circle
              key={radius}
              cx={48}
              cy={48}
              r={radius}
              stroke={Colors.primary5}
              strokeWidth={3}
              strokeLinecap="round"
              strokeOpacity={0.35 + index * 0.3}
              // One dash and one gap, together as long as the circumference.
              strokeDasharray={`${radius * 4} ${radius * 2.283}`}
            />
          ))}
        </Svg>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  space: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: space.xl },
});
