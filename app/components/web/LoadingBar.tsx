import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

/** A bar at the top of a page while it loads. It gets slower and slower, because the end isn't known. */
export function LoadingBar() {
  const [progress] = useState(() => new Animated.Value(0.08));
  useEffect(() => {
    const motion = Animated.timing(progress, {
      toValue: 0.94,
      duration: 12000,
      easing: Easing.out(Easing.poly(4)),
      useNativeDriver: false,
    });
    motion.start();
    return () => motion.stop();
  }, [progress]);
  const width = progress.interpolate({ inputRange: [0, 1], outputRange: ['0%', '100%'] });
  return (
    <Animated.View role="progressbar" aria-label={I18n.t('netInfo.loadingInfo')} style={[styles.bar, { width }]} />
  );
}

const styles = StyleSheet.create({
  bar: { position: 'absolute', top: 0, left: 0, height: 2, backgroundColor: Colors.primary5 },
});
