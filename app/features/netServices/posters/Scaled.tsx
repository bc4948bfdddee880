import type { ReactNode } from 'react';
import { View } from 'react-native';

type Props = { width: number; height: number; to: number; children: ReactNode };

/** Shows something of a fixed size smaller, as wide as `to`, where it finds no room. */
export function Scaled({ width, height, to, children }: Props) {
  const scale = Math.min(1, to / width);
  return (
    <View style={{ width: width * scale, height: height * scale }}>
      <View style={{ width, height, transform: [{ scale }], transformOrigin: 'top left' }}>{children}</View>
    </View>
  );
}
