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

/** Shows a text on one line. With `loop`, a text that is too long moves slowly to its end, and begins again. */
function Marquee({ loop, style, children }: NonNullable<Props['marqueeProps']> & { children: ReactNode }) {
  const [windowWidth, setWindowWidth] = useState(0);
  const [textWidth, setTextWidth] = useState(0);
  const [position] = useState(() => new Animated.Value(0));
  const hiddenWidth = loop ? Math.max(textWidth - windowWidth, 0) : 0;
  useEffect(() => {
    if (!hiddenWidth) return;
    const moveTo = (toValue: number, duration: number) =>
      Animated.timing(position, { toValue, duration, easing: Easing.linear, useNativeDriver: nativeDriver });
    const motion = Animated.loop(
      Animated.sequence([
        Animated.delay(1200),
        moveTo(-hiddenWidth, (hiddenWidth / PIXELS_A_SECOND) * 1000),
        Animated.delay(1200),
        moveTo(0, 0),
      ]),
    );
    motion.start();
    return () => {
      motion.stop();
      position.setValue(0);
    };
  }, [position, hiddenWidth]);
  return (
    <View style={styles.window} onLayout={({ nativeEvent }) => setWindowWidth(nativeEvent.layout.width)}>
      <Animated.View
        style={[styles.strip, { transform: [{ translateX: position }] }]}
        onLayout={({ nativeEvent }) => setTextWidth(nativeEvent.layout.width)}
      >
        <Text numberOfLines={1} style={[styles.text, style]}>
          {children}
        </Text>
      </Animated.View>
    </View>
  );
}

/** What stands at the end of the bar: the caller's own element or text, or a sign. */
const Sign = ({ mode, action }: Pick<Props, 'mode' | 'action'>) => {
  if (typeof action === 'string') return <Text style={styles.action}>{action}</Text>;
  if (action !== undefined && action !== null) return action;
  const isLink = mode === 'link';
  return (
    <Iconfont name={isLink ? 'youbian' : 'guanbi'} size={isLink ? ARROW_ICON_SIZE : 20} color={Colors.functionOrange} />
  );
};

/**
 * Shows a notice above a page. A press on it calls `onPress`. With the mode "closable", only its button can be pressed:
 * it closes the notice, and then calls `onPress`.
 */
export function NoticeBar({ mode, onPress, icon, action, marqueeProps, children }: Props) {
  const [isClosed, setClosed] = useState(false);
  if (isClosed) return null;
  const words = (
    <>
      {icon === undefined ? <Iconfont name="alert-circle-outline" size={20} color={Colors.functionOrange} /> : icon}
      {marqueeProps?.loop ? (
        <Marquee {...marqueeProps}>{children}</Marquee>
      ) : (
        <Text style={[styles.text, styles.still, marqueeProps?.style]}>{children}</Text>
      )}
    </>
  );
  if (mode !== 'closable') {
    return (
      <Press disabled={!onPress} onPress={() => onPress?.()} style={styles.bar}>
        {words}
        {mode ? <Sign mode={mode} action={action} /> : null}
      </Press>
    );
  }
  const close = () => {
    setClosed(true);
    onPress?.();
  };
  return (
    <View role="status" style={styles.bar}>
      {words}
      <Press
        reach={12}
        aria-label={typeof action === 'string' ? undefined : I18n.t('components.close')}
        onPress={close}
      >
        <Sign mode={mode} action={action} />
      </Press>
    </View>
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
