import { type ReactNode, useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { APPEARING_MS, HIDDEN_MS } from './delays';

const DURATION_MS = HIDDEN_MS + APPEARING_MS;

/**
 * Shows its children a moment later, even while the phone is busy drawing the rest of the screen. A state that changes
 * then would be drawn only afterwards.
 */
export function Delayed({ children }: { children: ReactNode }) {
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => {
    // An animation's own `delay` would wait for the busy code, too.
    const easing = (part: number) => Math.max(0, (part * DURATION_MS - HIDDEN_MS) / APPEARING_MS);
    const motion = Animated.timing(opacity, { toValue: 1, duration: DURATION_MS, easing, useNativeDriver: true });
    motion.start();
    return () => motion.stop();
  }, [opacity]);
  return <Animated.View style={{ opacity }}>{children}</Animated.View>;
}
