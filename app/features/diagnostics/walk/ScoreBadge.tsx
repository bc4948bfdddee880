import { StyleSheet, Text } from 'react-native';
import { GradientBackground } from '#/components/picture/GradientBackground';
import { radius, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { Score } from './scores';

type ScoreStyle = { linearColors: string[]; text: string; icon: string; color: string };

const good = { linearColors: ['#16894E', '#0F6639'], icon: 'chenggong', color: Colors.success5 };
const poor = { icon: 'alert-circle' };

export const scoreStyles: Record<Score, ScoreStyle> = {
  1: { ...poor, linearColors: ['#CF2F38', '#A3222A'], color: Colors.danger5, text: 'NetCheck.needImprove' },
  2: { ...poor, linearColors: ['#B45F06', '#8F4B04'], color: Colors.warning5, text: 'NetCheck.oridinary' },
  3: { ...good, text: 'NetCheck.well' },
  4: { ...good, text: 'NetCheck.veryGood' },
};

const unmeasured = { linearColors: [Colors.text2], text: 'NetCheck.notMeasured' };

/** Shows how good a part of the Wi-Fi is, or without a score that it was not measured. */
export function ScoreBadge({ score }: { score?: Score }) {
  const { linearColors, text } = score ? scoreStyles[score] : unmeasured;
  return (
    <GradientBackground width={104} height={26} stopColors={linearColors} style={styles.badge}>
      <Text numberOfLines={1} style={styles.text}>
        {I18n.t(text)}
      </Text>
    </GradientBackground>
  );
}

const styles = StyleSheet.create({
  badge: { borderRadius: radius.full, overflow: 'hidden', alignItems: 'center', justifyContent: 'center' },
  text: { ...type.note, fontWeight: '600', color: Colors.bg3 },
});
