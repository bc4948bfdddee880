import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, Text, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { Iconfont } from '#/components/icon/Iconfont';
import { nativeDriver } from '#/components/overlay/motion';
import { fill, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { keepAwake } from '#/platform/keepAwake';

type Props = { loading: boolean; text?: string; subTips?: string };

const SIZE = 100;
const TURN_MS = 2000;
const CIRCUMFERENCE = 2 * Math.PI * 44;

/** A ring around a router, with texts below it. While `loading`, the ring turns and the phone stays awake. */
export function HomeLoadingRing({ loading, text = I18n.t('common.loading'), subTips }: Props) {
  const [turn] = useState(() => new Animated.Value(0));
  useEffect(() => {
    if (!loading) return;
    const once = { toValue: 1, duration: TURN_MS, easing: Easing.in(Easing.ease), useNativeDriver: nativeDriver };
    turn.setValue(0);
    const turning = Animated.loop(Animated.timing(turn, once));
    turning.start();
    return () => turning.stop();
  }, [loading, turn]);
  useEffect(() => (loading ? keepAwake() : undefined), [loading]);
  const rotate = turn.interpolate({ inputRange: [0, 1], outputRange: ['0deg', '360deg'] });
  return (
    <View role="status" aria-busy={loading} style={styles.ring}>
      <View style={styles.picture}>
        <Animated.View style={{ transform: [{ rotate }] }}>
          <Svg width={SIZE} height={SIZE} viewBox="0 0 100 100" fill="none" aria-hidden>
            <Circle cx={50} cy={50} r={44} stroke={Colors.primary1} strokeWidth={6} />
            <Circle
              cx={50}
              cy={50}
              r={44}
              stroke={Colors.primary5}
              strokeWidth={6}
              strokeLinecap="round"
              strokeDasharray={[CIRCUMFERENCE / 4, CIRCUMFERENCE]}
            />
          </Svg>
        </Animated.View>
        <View style={[fill, styles.middle]}>
          <Iconfont name="router-wireless" size={40} color={Colors.primary5} />
        </View>
      </View>
      {text ? <Text style={styles.text}>{text}</Text> : null}
      {subTips ? <Text style={styles.tips}>{subTips}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  ring: { alignItems: 'center', paddingBottom: 20 },
  picture: { marginTop: 10, width: SIZE, height: SIZE },
  middle: { alignItems: 'center', justifyContent: 'center' },
  text: { ...type.name, marginTop: 10, fontWeight: '700', textAlign: 'center' },
  tips: { ...type.note, color: Colors.text1, marginTop: 10, textAlign: 'center' },
});
