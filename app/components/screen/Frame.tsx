import { type ReactNode, useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { pageColumn, useWholeWindow, WholeWindow } from '../pageWidth';

/** Keeps a screen to a column on a wide window, unless something in it wants the whole window. */
export function Frame({ children }: { children: ReactNode }) {
  /** How many screens or parts of them want it. */
  const [wideCount, setWideCount] = useState(0);
  const takeWindow = useCallback(() => {
    setWideCount((count) => count + 1);
    return () => setWideCount((count) => count - 1);
  }, []);
  // If another frame is around this one, only this one limits the width.
  useWholeWindow();
  return (
    <WholeWindow value={takeWindow}>
      <View style={[styles.frame, wideCount ? null : pageColumn()]}>{children}</View>
    </WholeWindow>
  );
}

const styles = StyleSheet.create({ frame: { flex: 1 } });
