import type { ReactNode } from 'react';
import { View } from 'react-native';

type Props = { width: number; height: number; to: number; children: ReactNode };

/** Scales content of a fixed size down to the width `to`, if it is wider. */
export function Scaled({ width, height, to, children }: Props) {
  const scale = Math.min(1, to / width);
  return (
    <View style={{ width: width * scale, height: height * scale }}>
      <View style={{ width, height, transform: [{ scale }], transformOrigin: 'top left' }}>{children}</View>
    </View>
  );
}
