import { useIsFocused } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Floating } from '#/components/overlay/Floating';
import { useInsets } from '#/components/screen/useInsets';
import { fill, radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { useTurn } from '../popups/useTurn';

export type Tip = { name: string; icon: string };

type Props = { tips: Tip[]; due: boolean; onDone: () => void };

/** Pictures over the whole screen that explain a tab at its first use. A press anywhere shows the next one. */
export function FirstTips({ tips, due, onDone }: Props) {
  const [at, setAt] = useState(0);
  const { bottom } = useInsets();
  const tip = tips[at];
  const shown = useTurn(useIsFocused() && due && !!tip);
  if (!shown || !tip) return null;
  const isLast = at === tips.length - 1;
  const next = () => {
    setAt(at + 1);
    if (isLast) onDone();
  };
  return (
    <Floating onBack={() => true}>
      <Pressable
        role="button"
        aria-label={I18n.t(isLast ? 'common.gotit' : 'tips.next')}
        onPress={next}
        style={styles.page}
      >
        <View style={styles.disc}>
          <Iconfont name={tip.icon} size={96} color={Colors.white} />
        </View>
        <Text style={styles.title}>{I18n.t(`tips.${tip.name}`)}</Text>
        <Text style={styles.text}>{I18n.t(`tips.${tip.name}Text`)}</Text>
        <View style={[styles.foot, { bottom: bottom + space.xxl }]}>
          {tips.length > 1 ? (
            <View style={styles.dots}>
              {tips.map(({ name }) => (
                <View key={name} style={[styles.dot, name === tip.name && styles.now]} />
              ))}
            </View>
          ) : null}
          <View style={styles.button}>
            <Text style={styles.buttonText}>{I18n.t(isLast ? 'common.gotit' : 'tips.next')}</Text>
          </View>
        </View>
      </Pressable>
    </Floating>
  );
}

const styles = StyleSheet.create({
  page: {
    ...fill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.m,
    paddingHorizontal: space.xxl,
    paddingBottom: 120,
    backgroundColor: Colors.primary5,
  },
  disc: {
    width: 200,
    height: 200,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: space.l,
    borderRadius: 100,
    backgroundColor: '#FFFFFF26',
  },
  title: { ...type.figure, color: Colors.white, textAlign: 'center' },
  text: { ...type.row, color: Colors.white, textAlign: 'center' },
  foot: { position: 'absolute', left: 0, right: 0, alignItems: 'center', gap: space.l },
  dots: { flexDirection: 'row', gap: space.s },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: '#FFFFFF59' },
  now: { width: 20, backgroundColor: Colors.white },
  button: {
    minWidth: 160,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: Colors.white,
  },
  buttonText: { ...type.name, color: Colors.primary5 },
});
