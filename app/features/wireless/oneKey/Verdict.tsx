import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { space, tones, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

type Props = {
  /** Negative when it became worse. */
  percent?: string;
  points?: number;
  /** When the run ended. */
  time?: string;
};

const verdictOf = (percent: number) => {
  if (percent > 0) return { key: 'zarMgr.better', icon: 'chenggong', tone: tones.success } as const;
  if (percent < 0) return { key: 'zarMgr.worse', icon: 'alert-circle-outline', tone: tones.warning } as const;
  return { key: 'zarMgr.asBefore', icon: 'shuoming', tone: tones.primary } as const;
};

/** First of all whether a run made it better. */
export function Verdict({ percent = '0', points = 0, time }: Props) {
  const change = Number.parseFloat(percent) || 0;
  const { key, icon, tone } = verdictOf(change);
  return (
    <Card>
      <View style={styles.line}>
        <Iconfont name={icon} size={40} color={tone.text} />
        <View style={styles.words}>
          <Text role="heading" style={type.title}>
            {I18n.t(key, { percent: Math.abs(change) })}
          </Text>
          <Text style={type.text}>{I18n.t('zarMgr.points', { count: points })}</Text>
          {time ? <Text style={type.note}>{time}</Text> : null}
        </View>
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
});
