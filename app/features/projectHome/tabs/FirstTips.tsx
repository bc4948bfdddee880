import { useRef, useState } from 'react';
import { Pressable, type PressableProps, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { meantPress } from '#/components/kit/meantPress';
import { Floating } from '#/components/overlay/Floating';
import { useDialog } from '#/components/overlay/useDialog';
import { useInsets } from '#/components/screen/useInsets';
import { fill, radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { useTurn } from '../popups/useTurn';

export type Tip = { name: string; icon: string };

type Props = { tips: Tip[]; due: boolean; onDone: () => void };

type CoverProps = PressableProps & { tip: string; onPress: () => void };

/** Covers the page, for screen readers, too. A double press shows only one more `tip`. */
const Cover = ({ tip, onPress, ...props }: CoverProps) => {
  const page = useRef<View>(null);
  useDialog(page);
  return <Pressable ref={page} {...props} onPress={meantPress(onPress, tip)} />;
};

/**
 * Covers the screen at the first use of a tab with pictures that explain it. A press anywhere shows the next one; the
 * last press calls `onDone`.
 */
export function FirstTips({ tips, due, onDone }: Props) {
  const [index, setIndex] = useState(0);
  const { bottom } = useInsets();
  const side = Math.min(200, useWindowDimensions().height * 0.3);
  const tip = tips[index];
  const isShown = useTurn(due && !!tip);
  if (!isShown || !tip) return null;
  const isLast = index === tips.length - 1;
  const showNext = () => {
    setIndex(index + 1);
    if (isLast) onDone();
  };
  return (
    <Floating onBack={() => true}>
      <Cover
        tip={tip.name}
        role="button"
        aria-label={I18n.t(isLast ? 'common.gotit' : 'tips.next')}
        onPress={showNext}
        style={styles.page}
      >
        <View style={styles.picture}>
          <View style={[styles.disc, { width: side, height: side }]}>
            <Iconfont name={tip.icon} size={side * 0.48} color={Colors.white} />
          </View>
        </View>
        <View style={styles.words}>
          <Text style={styles.title}>{I18n.t(`tips.${tip.name}`)}</Text>
          <Text style={styles.text}>{I18n.t(`tips.${tip.name}Text`)}</Text>
        </View>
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
      </Cover>
    </Floating>
  );
}

const styles = StyleSheet.create({
  page: {
    ...fill,
    gap: space.xl,
    paddingHorizontal: space.xxl,
    paddingBottom: 120,
    backgroundColor: Colors.primary5,
  },
  // Keeps the picture in its place, however long the text is.
  picture: { flex: 1, alignItems: 'center', justifyContent: 'flex-end' },
  disc: { alignItems: 'center', justifyContent: 'center', borderRadius: radius.full, backgroundColor: '#FFFFFF26' },
  words: { flex: 1, gap: space.m },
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
