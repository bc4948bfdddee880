import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';
import type { TestRecord } from './siteTestRun';
import { rateAt, testChannels } from './testChannels';

/** Shows the rate that was measured on a Wi-Fi channel, in percent, or "--" if there is none yet. */
const Circle = ({ channel, rate }: { channel: number; rate?: number }) => (
  <View accessible style={styles.channel}>
    <View style={styles.circle}>
      <Text style={[type.label, !rate && styles.missing]}>{rate ? withUnit(rate, '%') : '--'}</Text>
      {rate ? (
        <View style={styles.mark}>
          <Iconfont name="chenggong" size={16} color={Colors.success5} />
        </View>
      ) : null}
    </View>
    <Text style={[type.note, styles.name]}>
      {I18n.t('common.channel')}
      {'\n'}
      {channel}
    </Text>
  </View>
);

/** What was measured on each channel so far. */
export const ChannelCircles = ({ record }: { record: TestRecord }) => (
  <Card title={I18n.t('highDensity.channelRate')}>
    <View style={styles.channels}>
      {testChannels.map((channel) => (
        <Circle key={channel} channel={channel} rate={rateAt(record, channel)} />
      ))}
    </View>
  </Card>
);

const styles = StyleSheet.create({
  channels: { flexDirection: 'row', flexWrap: 'wrap', rowGap: space.m },
  channel: { width: '20%', alignItems: 'center', gap: space.xs },
  circle: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 26,
    backgroundColor: tones.neutral.ground,
  },
  missing: { color: tones.neutral.text },
  mark: { position: 'absolute', right: -2, bottom: -2, borderRadius: 8, backgroundColor: Colors.bg3 },
  name: { textAlign: 'center' },
});
