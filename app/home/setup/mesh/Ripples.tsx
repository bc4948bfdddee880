import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { nativeDriver } from '#/components/overlay/motion';
import { fill } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

const colors = [Colors.primary5, Colors.primary6, '#4F8BF5'];
const DURATION_MS = 3000;
const CENTRE_SIZE = 64;
const FIELD_SIZE = 200;

/** Draws circles that spread around a router, as a sign that a search is running. */
export function Ripples() {
  const [circles] = useState(() => colors.map((color) => ({ color, value: new Animated.Value(0) })));
  useEffect(() => {
    const spread = Animated.parallel(
      circles.map(({ value }, index) =>
        Animated.sequence([
          Animated.delay((index * DURATION_MS) / circles.length),
          Animated.loop(
            Animated.timing(value, {
              toValue: 1,
              duration: DURATION_MS,
              easing: Easing.out(Easing.ease),
              useNativeDriver: nativeDriver,
            }),
          ),
        ]),
      ),
    );
    spread.start();
    return () => spread.stop();
  }, [circles]);
  return (
    <View aria-hidden style={styles.field}>
      {circles.map(({ color, value }) => {
        const scale = value.interpolate({ inputRange: [0, 1], outputRange: [CENTRE_SIZE / FIELD_SIZE, 1] });
        const opacity = value.interpolate({ inputRange: [0, 1], outputRange: [0.5, 0] });
        return (
          <Animated.View
            key={color}
            style={[fill, styles.circle, { backgroundColor: color, opacity, transform: [{ scale }] }]}
          />
        );
      })}
      <View style={styles.middle}>
        <Iconfont name="router-wireless" size={32} color={Colors.bg3} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  field: { width: FIELD_SIZE, height: FIELD_SIZE, alignSelf: 'center', alignItems: 'center', justifyContent: 'center' },
  circle: { borderRadius: FIELD_SIZE / 2 },
  middle: {
    width: CENTRE_SIZE,
    height: CENTRE_SIZE,
    borderRadius: CENTRE_SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.primary5,
  },
});
