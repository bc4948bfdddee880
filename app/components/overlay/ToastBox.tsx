import { useEffect, useState } from 'react';
import { AccessibilityInfo, Animated, StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import type { ToastEntry } from '#/core/overlays';
import { Iconfont } from '../icon/Iconfont';
import { meantPress } from '../kit/meantPress';
import { shadow, space, type } from '../theme';
import { MOTION_MS } from './layer';
import { nativeDriver } from './motion';

const colors: Record<string, string | undefined> = { zhengque: '#6FD39B', cuowu: '#FF9A9F' };

export type ToastText = Pick<ToastEntry, 'text' | 'duration' | 'icon' | 'onClosed'>;

/**
 * A short message, which disappears by itself or when it is pressed. With the duration 0 it stays until its caller
 * removes it.
 */
export function ToastBox({ entry, leaving, close }: { entry: ToastText; leaving: boolean; close: () => void }) {
  const { text, duration, icon, onClosed } = entry;
  // biome-ignore lint/correctness/useExhaustiveDependencies: an updated toast starts its time anew
  useEffect(() => {
    if (leaving || !(duration > 0)) return;
    const timer = setTimeout(close, duration);
    return () => clearTimeout(timer);
  }, [entry, leaving]);
  useEffect(() => {
    if (leaving) onClosed?.();
  }, [leaving, onClosed]);
  useEffect(() => AccessibilityInfo.announceForAccessibility(text), [text]);
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const toValue = leaving ? 0 : 1;
    Animated.timing(opacity, { toValue, duration: MOTION_MS, useNativeDriver: nativeDriver }).start();
  }, [leaving, opacity]);
  return (
    <Animated.View
      role="status"
      style={[styles.box, { opacity, pointerEvents: leaving ? 'none' : 'auto' }]}
      onStartShouldSetResponder={() => duration > 0}
      onResponderRelease={meantPress(close)}
    >
      {icon ? <Iconfont name={icon} size={20} color={colors[icon] ?? Colors.bg3} /> : null}
      {text ? <Text style={styles.text}>{text}</Text> : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    maxWidth: 340,
    marginHorizontal: space.xl,
    paddingHorizontal: space.l,
    paddingVertical: space.m,
    borderRadius: 14,
    backgroundColor: Colors.text1,
    ...shadow.raised,
  },
  text: { ...type.text, color: Colors.bg3, flexShrink: 1 },
});
