import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { SuccessResult } from '#/components/screen/SuccessResult';
import { space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { BandsList, BandsRow } from './BandsRow';
import { channelNumber } from './channelLists';
import type { OptimizeListEntry } from './ratio';

const betterColor = tones.success.text;
const worseColor = tones.warning.text;

/**
 * Shows a radio's channel before and after an optimisation, and by how much the interference has changed. `rate`: its
 * reduction in percentage points; below 0 it has grown.
 */
const ChannelChange = ({ before, after, rate }: { before: string; after: string; rate?: number }) => {
  const oldChannel = channelNumber(before);
  const newChannel = channelNumber(after);
  if (!oldChannel && !newChannel) return <Text style={type.note}>–</Text>;
  const isSame = oldChannel === newChannel;
  return (
    <>
      <Text style={[isSame ? type.text : type.label, isSame && styles.same]}>
        {oldChannel || '–'} → {newChannel || '–'}
      </Text>
      {rate ? (
        <Text style={[type.note, { color: rate > 0 ? betterColor : worseColor }]}>
          {I18n.t(rate > 0 ? 'optimizeNet.less' : 'optimizeNet.more', { rate: Math.abs(rate) })}
        </Text>
      ) : null}
    </>
  );
};

/** Shows an access point with the channels of both its radios before and after an optimisation. */
const renderRow = (entry: OptimizeListEntry) => (
  <BandsRow
    device={entry}
    low={
      <ChannelChange
        before={entry.beforeOptimizeChannel2gNum}
        after={entry.afterOptimizeChannel2gNum}
        rate={entry.disturbReduceRate2g}
      />
    }
    high={
      <ChannelChange
        before={entry.beforeOptimizeChannel5gNum}
        after={entry.afterOptimizeChannel5gNum}
        rate={entry.disturbReduceRate5g}
      />
    }
  />
);

const isBetter = ({ disturbReduceRate2g = 0, disturbReduceRate5g = 0 }: OptimizeListEntry) =>
  disturbReduceRate2g > 0 || disturbReduceRate5g > 0;

const Counts = ({ name, color, low, high }: { name: string; color: string; low: number; high: number }) => (
  <View style={styles.counts}>
    <Text style={[type.text, styles.name, { color }]}>{name}</Text>
    <Text style={[type.label, styles.cell, { color }]}>{low}</Text>
    <Text style={[type.label, styles.cell, { color }]}>{high}</Text>
  </View>
);

/**
 * Shows how many radios have less or more interference since their channels were optimised, and lists the access points
 * with their old and new channels.
 */
export default function ChannelOptimizeResult({ route }: ScreenProps<'ChannelOptimizeResult'>) {
  const { network, optimizeList, ...counts } = route.params;
  useHeader({ title: I18n.t('optimizeNet.optimizeComplete'), subtitle: network.networkName });
  const leave = () => back(route);
  if (!optimizeList.length) {
    return (
      <Screen>
        <SuccessResult
          summaryText={I18n.t('optimizeNet.allDeviceAreBestChannel')}
          detailText={[I18n.t('optimizeNet.noJustChannel')]}
          onButtonPress={leave}
        />
      </Screen>
    );
  }
  const betterCount = optimizeList.filter(isBetter).length;
  const { channel2gBetterNum, channel2gWorseNum, channel2gTotalNum } = counts;
  const { channel5gBetterNum, channel5gWorseNum, channel5gTotalNum } = counts;
  return (
    <Screen scroll={false} foot={<Button onPress={leave}>{I18n.t('common.back')}</Button>}>
      <BandsList
        data={optimizeList}
        above={
          <Card>
            <View style={styles.verdict}>
              <Iconfont
                name={betterCount ? 'chenggong' : 'shuoming'}
                size={40}
                color={betterCount ? Colors.success5 : Colors.primary5}
              />
              <Text role="heading" style={[type.title, styles.name]}>
                {betterCount
                  ? I18n.t('optimizeNet.interferenceReduced', { disturbReduceRate: betterCount })
                  : I18n.t('optimizeNet.noneBetter')}
              </Text>
            </View>
            <View style={styles.counts}>
              <Text style={[type.note, styles.name]}>{I18n.t('optimizeNet.disturb')}</Text>
              <Text style={[type.note, styles.cell]}>2.4 GHz</Text>
              <Text style={[type.note, styles.cell]}>5 GHz</Text>
            </View>
            <Counts
              name={I18n.t('optimizeNet.better')}
              color={betterColor}
              low={channel2gBetterNum}
              high={channel5gBetterNum}
            />
            <Counts
              name={I18n.t('optimizeNet.worse')}
              color={worseColor}
              low={channel2gWorseNum}
              high={channel5gWorseNum}
            />
            <Counts
              name={I18n.t('optimizeNet.unchanged')}
              color={Colors.text2}
              low={channel2gTotalNum - channel2gBetterNum - channel2gWorseNum}
              high={channel5gTotalNum - channel5gBetterNum - channel5gWorseNum}
            />
          </Card>
        }
        renderRow={renderRow}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  verdict: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  counts: { flexDirection: 'row' },
  name: { flex: 1 },
  cell: { width: 80 },
  same: { color: Colors.text2 },
});
