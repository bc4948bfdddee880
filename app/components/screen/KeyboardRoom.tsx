import { type ReactNode, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { AboveKeyboard } from './AboveKeyboard';

type Props = { style?: StyleProp<ViewStyle>; children?: ReactNode };

/** Ends above the phone's keyboard. The framework's view needs to know where in the window it begins. */
export function KeyboardRoom({ style, children }: Props) {
  const frame = useRef<View>(null);
  const [top, setTop] = useState(0);
  // On Android, `measureInWindow` leaves out the status bar.
  const measure = () => frame.current?.measure((_x, _y, _width, _height, _left, pageTop) => setTop(pageTop));
  return (
    <View ref={frame} style={styles.fill} onLayout={measure}>
      <AboveKeyboard keyboardVerticalOffset={top} style={[styles.fill, style]}>
        {children}
      </AboveKeyboard>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
