import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Easing, type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { nativeDriver } from '../overlay/motion';
import { radius, space, tones, type } from '../theme';
import { Press } from './Press';

type Props = {
  /** "closable" shows a close sign at the end, "link" an arrow. */
  mode?: 'closable' | 'link';
  onPress?: () => void;
  /** Null for no icon. */
  icon?: ReactNode;
  /** In place of the sign. */
  action?: ReactNode;
  marqueeProps?: { loop?: boolean; style?: StyleProp<TextStyle> };
  children?: ReactNode;
};

const PIXELS_A_SECOND = 40;
/** The arrow itself is half as high as its icon. */
const ARROW_ICON_SIZE = 24;

function Marquee({ loop, style, children }: NonNullable<Props['marqueeProps']> & { children: ReactNode }) {
  const [room, setRoom] = useState(0);
  const [length, setLength] = useState(0);
  const [position] = useState(() => new Animated.Value(0));
  const hiddenWidth = loop && length > room ? length - room : 0;
  useEffect(() => {
    if (!hiddenWidth) return;
    const to = (toValue: number, duration: number) =>
      Animated.timing(position, { toValue, duration, easing: Easing.linear, useNativeDriver: nativeDriver });
    const motion = Animated.loop(
      Animated.sequence([
        Animated.delay(1200),
        to(-hiddenWidth, (hiddenWidth / PIXELS_A_SECOND) * 1000),
        Animated.delay(1200),
        to(0, 0),
      ]),
    );
    motion.start();
    return () => {
      motion.stop();
      position.setValue(0);
    };
  }, [position, hiddenWidth]);
  return (
    <View style={styles.window} onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}>
      <Animated.View
        style={[styles.strip, { transform: [{ translateX: position }] }]}
        onLayout={({ nativeEvent }) => setLength(nativeEvent.layout.width)}
      >
        <Text numberOfLines={1} style={[styles.text, style]}>
          {children}
        </Text>
      </Animated.View>
    </View>
  );
}

/** One line that the user should see, over the page. */
export function NoticeBar({ mode, onPress, icon, action, marqueeProps, children }: Props) {
  const [closed, setClosed] = useState(false);
  if (closed) return null;
  const sign =
    mode &&
    (action ??
      (mode === 'link' ? (
        <Iconfont name="youbian" size={ARROW_ICON_SIZE} color={Colors.functionOrange} />
      ) : (
        <Iconfont name="guanbi" size={20} color={Colors.functionOrange} />
      )));
  const press = () => {
    if (mode === 'closable') setClosed(true);
    onPress?.();
  };
  const bar = (
    <>
      {icon === undefined ? <Iconfont name="alert-circle-outline" size={20} color={Colors.functionOrange} /> : icon}
      {marqueeProps?.loop ? (
        <Marquee {...marqueeProps}>{children}</Marquee>
      ) : (
        <Text style={[styles.text, styles.still, marqueeProps?.style]}>{children}</Text>
      )}
    </>
  );
  if (mode === 'closable') {
    return (
      <View role="status" style={styles.bar}>
        {bar}
        <Press
          reach={12}
          aria-label={typeof sign === 'string' ? undefined : I18n.t('components.close')}
          onPress={press}
        >
          {typeof sign === 'string' ? <Text style={styles.action}>{sign}</Text> : sign}
        </Press>
      </View>
    );
  }
  return (
    <Press disabled={!onPress} onPress={press} style={styles.bar}>
      {bar}
      {typeof sign === 'string' ? <Text style={styles.action}>{sign}</Text> : sign}
    </Press>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.s,
    minHeight: 44,
    paddingHorizontal: space.m,
    paddingVertical: space.s,
    borderRadius: radius.tile,
    backgroundColor: Colors.warning10,
  },
  text: type.text,
  still: { flex: 1 },
  window: { flex: 1, overflow: 'hidden', flexDirection: 'row' },
  strip: { flexShrink: 0 },
  action: { ...type.label, color: tones.warning.text },
});
