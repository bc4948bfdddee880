/*
 * Reads the log of the latest optimisation, groups its channel changes by access point and band,
 * and adds what the device list knows about each point. The steps depend on each other: the log
 * must be read and accepted before the points are grouped and matched by serial number. The result
 * is drawn as a list below a card with the verdict. While the run hasn't ended, progress takes the
 * place of both.
 */
import dayjs from 'dayjs';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { Reading } from '#/components/screen/Reading';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { space, tones, type } from '#/components/theme';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { BandsList, BandsRow } from '../channels/BandsRow';
import { controllerScanKey } from './controllerScan';
import { getLatestRatioLog, hasEnded, type RrmChange } from './ratioConfig';

/**
 * Channels in the 2.4 GHz band are numbered 1 to 14, so a higher number is taken as 5 GHz.
 */
const LAST_2GHZ_CHANNEL = 14;

/**
 * Shows the old and the new channel of each change in one band, or a dash if the band has none.
 */
const ChannelChanges = ({ changes }: { changes: RrmChange[] }) =>
  changes.length ? (
    changes.map(({ channel, channel_adv_not_only_tl: newChannel }) => (
      <Text key={channel} style={type.label}>
        {channel} → {newChannel}
      </Text>
    ))
  ) : (
    <Text style={type.note}>–</Text>
  );

/** Returns the access points of a run with their changes, by band. */
const groupByPoint = (changes: RrmChange[] = []) => {
  // A Map keeps the order of first insertion, so the points appear in the order in which the log
  // first names them.
  const points = new Map<string, { serialNumber: string; low: RrmChange[]; high: RrmChange[] }>();
  for (const change of changes) {
    // The first change of a point creates its entry, and later ones find it again. Setting an
    // entry that exists keeps its place. For example, A 6→11, B 36→149, A 44→52 gives A with one
    // low and one high change, then B with one high change.
    const point = points.get(change.ap_sn) ?? { serialNumber: change.ap_sn, low: [], high: [] };
    points.set(change.ap_sn, point);
    // The old channel decides the band: 14 goes to low, 36 to high.
    point[change.channel > LAST_2GHZ_CHANNEL ? 'high' : 'low'].push(change);
  }
  return [...points.values()];
};

/**
 * Shows which access points have changed their channels in the network's last Wi-Fi optimisation, or that it failed or
 * still runs.
 */
export default function OptimizeNetDetailEn({ route }: ScreenProps<'OptimizeNetDetailEn'>) {
  const { network } = route.params;
  useHeader({ title: I18n.t('OptimizeIntl.detailTitle'), subtitle: network.networkName });
  // What an earlier visit has read may belong to the previous run.
  const [openedAt] = useState(Date.now);
  const query = useRead(controllerScanKey(network, 'detail', `${openedAt}`), async () => {
    const run = await getLatestRatioLog(network);
    // A refused read arrives as a result, not as an exception. Throwing makes it a failed query,
    // so that the page shows the failure and not an empty list.
    if (!run.success) throw new Error(run.msg);
    // Without its result, nobody knows whether it changed anything.
    if (run.rrmStatus === 'complete' && !run.modifyList) throw new Error('');
    // If this fails, only serial numbers are shown.
    const { deviceList } = await getDevicesList(network, true, { workRole: 'apLayer' });
    return {
      run,
      points: groupByPoint(run.modifyList).map((point) => {
        // If the list has a serial number twice, the last entry counts. Without a match, device is
        // undefined, and spreading it adds nothing.
        const device = deviceList.findLast(({ serialNumber }) => serialNumber === point.serialNumber);
        // The point is spread last, so that its serial number and its changes win over fields of
        // the same name in the device.
        return { ...device, deviceType: device?.productClass, ...point };
      }),
    };
  });
  const { data, refetch } = query;
  // Covers both loading and failure, which Reading tells apart. It has nothing to draw itself, as
  // the code below draws the data.
  if (!data) {
    return (
      <Screen onRefresh={refetch}>
        <Reading query={query} failure={I18n.t('optimizeNet.getOptimizedDeviceError')}>
          {() => null}
        </Reading>
      </Screen>
    );
  }
  const { run, points } = data;
  // Must come before the verdict, which knows just failed or not and would show a run that is
  // still going as a success.
  if (!hasEnded(run.rrmStatus)) {
    return (
      <Screen onRefresh={refetch}>
        <RunProgress title={I18n.t('OptimizeIntl.optimizing.tip1')} note={I18n.t('OptimizeIntl.optimizing.tip2')} />
      </Screen>
    );
  }
  const isFailed = run.rrmStatus === 'failed';
  // A count of 0 or none at all selects the text that says nothing has changed.
  const changedText = I18n.t(run.modifyCount ? 'OptimizeIntl.changed' : 'OptimizeIntl.noneChanged', {
    count: run.modifyCount,
  });
  return (
    <Screen scroll={false}>
      <BandsList
        data={points}
        onRefresh={refetch}
        above={
          <Card>
            <View style={styles.verdict}>
              <Iconfont
                name={isFailed ? 'alert-circle-outline' : 'chenggong'}
                size={40}
                color={(isFailed ? tones.danger : tones.success).text}
              />
              <View style={styles.words}>
                <Text role="heading" style={type.title}>
                  {isFailed ? I18n.t('OptimizeIntl.lastFailed') : changedText}
                </Text>
                <Text style={type.text}>
                  {isFailed ? I18n.t('OptimizeIntl.failedNote') : I18n.t('OptimizeIntl.looked', { count: run.count })}
                </Text>
                <Text style={type.note}>
                  {dayjs(run.createTime).format('YYYY-MM-DD HH:mm')} ~{' '}
                  {dayjs(run.updateTime).format('YYYY-MM-DD HH:mm')}
                </Text>
              </View>
            </View>
          </Card>
        }
        renderRow={(point) => (
          <BandsRow
            device={point}
            low={<ChannelChanges changes={point.low} />}
            high={<ChannelChanges changes={point.high} />}
          />
        )}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  verdict: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
});
