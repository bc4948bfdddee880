import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { busyTone } from '../busy';
import type { TestRecord } from './followTest';
import { busyAt, testChannels } from './testChannels';

const Circle = ({ channel, busy }: { channel: number; busy?: number }) => {
  const tone = tones[busy ? busyTone(busy) : 'neutral'];
  return (
    <View accessible style={styles.channel}>
      <View style={[styles.circle, { backgroundColor: tone.ground }]}>
        <Text style={[type.label, { color: tone.text }]}>{busy ? `${busy}%` : '--'}</Text>
        {busy ? (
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
};

/** How busy each channel is, as far as it was measured. */
export const ChannelCircles = ({ record }: { record: TestRecord }) => (
  <Card title={I18n.t('highDensity.channelRate')}>
    <View style={styles.channels}>
      {testChannels.map((channel) => (
        <Circle key={channel} channel={channel} busy={busyAt(record, channel)} />
      ))}
    </View>
  </Card>
);

const styles = StyleSheet.create({
  channels: { flexDirection: 'row', flexWrap: 'wrap', rowGap: space.m },
  channel: { width: '20%', alignItems: 'center', gap: space.xs },
  circle: { width: 52, height: 52, borderRadius: 26, alignItems: 'center', justifyContent: 'center' },
  mark: { position: 'absolute', right: -2, bottom: -2, borderRadius: 8, backgroundColor: Colors.bg3 },
  name: { textAlign: 'center' },
});
