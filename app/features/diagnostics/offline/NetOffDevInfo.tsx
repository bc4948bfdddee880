import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { DeviceCount } from '#/components/screen/DeviceCount';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { formatDateTime } from '#/core/helpers/format';
import { navigate, type ScreenProps } from '#/core/navigation';
import { isOf } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { navigationToDevDetail } from '#/features/devDetail';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isRestarting } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { diagnoseOffline, type OfflineReport, type SearchStep } from './diagnose';
import { FaultCard } from './FaultCard';
import { useSearch } from './useSearch';

const kinds = [
  { kind: 'Gateway', icon: 'wangguan', name: 'utils.gateway' },
  { kind: 'Switch', icon: 'jiaohuan_new', name: 'utils.switch' },
  { kind: 'ZOQ', icon: 'wuxianluyou', name: 'utils.wirelessRouter' },
  { kind: 'Ap', icon: 'wuxian_ap', name: 'netInfo.accessPoints' },
] as const;

/**
 * Finds out why devices of a network are offline, and shows the reasons and what to do about them. Leads to the
 * devices near by.
 */
export default function NetOffDevInfo({ route }: ScreenProps<'NetOffDevInfo'>) {
  const t = I18n.t;
  const { network, localOnly = false, flag, info } = route.params;
  const fromNimbo = !localOnly || flag === 'FromNimbo';
  useHeader({ title: t('netInfo.offlineDiagnosis'), subtitle: network.networkName || t('netInfo.unknownProject') });
  const [step, setStep] = useState<SearchStep>('list');
  const { data, error, isFetching, refetch } = useSearch(['offlineDiagnosis', network.lnid], (stopFlag) =>
    diagnoseOffline(network, fromNimbo, stopFlag, setStep, info),
  );
  const unfinishedSearch =
    error && !isFetching ? (
      <Failure title={t('netInfo.offlineDiagnosisFail')} error={error} onRetry={refetch} />
    ) : (
      <RunProgress
        needsPhone
        title={t(step === 'list' ? 'netInfo.readingDevices' : 'netInfo.searchingDevices')}
        note={t('netInfo.searchTakes')}
      />
    );
  return (
    <Screen foot={data ? <Button onPress={refetch}>{t('Faq.searchAgain')}</Button> : undefined}>
      <Overview network={network} info={info} report={data} />
      {data ? (
        <Report
          report={data}
          onRetry={refetch}
          // Searches again after the device was removed on its page.
          onOpen={(device) =>
            void navigationToDevDetail(network, device, fromNimbo, undefined, undefined, undefined, refetch)
          }
        />
      ) : (
        unfinishedSearch
      )}
      {data ? (
        <Rows>
          <Row
            icon="radar"
            title={t('netInfo.nearby')}
            note={t('netInfo.nearbyNote')}
            onPress={() => navigate('NetOffDevList', { network, localOnly: !fromNimbo })}
          />
        </Rows>
      ) : null}
    </Screen>
  );
}

const countByModel = (devices: DeviceRecord[]) => {
  const counts = new Map<string, number>();
  for (const device of devices) {
    const { deviceTypeName } = transformDeviceInfo(device);
    counts.set(deviceTypeName, (counts.get(deviceTypeName) ?? 0) + 1);
  }
  return [...counts];
};

type OverviewProps = { network: NetworkRecord; info?: DeviceRecord; report?: OfflineReport };

/** Shows how many devices of each kind the network has and how many are online, and sums up which are offline. */
function Overview({ network, info, report }: OverviewProps) {
  const t = I18n.t;
  // Until the search is over, the network's record has the last known numbers.
  const deviceCounts = report?.counts ?? network;
  const allOfflineDevices = report?.groups.flatMap(({ devices }) => devices) ?? [];
  const offlineDevices = allOfflineDevices.filter((device) => !isRestarting(device));
  const summarise = () => {
    // The user comes from the page of an offline access point: only access points count. `info` may be older.
    if (info && isOf(info.productType, 'AP') && !isRestarting({ ...info, onlineStatus: 'OFF' })) {
      const restartingPoints = allOfflineDevices.filter(
        (device) => isRestarting(device) && isOf(device.productType, 'AP'),
      );
      const offlineApEn = (deviceCounts.offlineAp ?? 0) - restartingPoints.length;
      return t('netInfo.offlineInfo1', { offlineApEn, nameEn: info.productClass });
    }
    if (!offlineDevices.length) return '';
    const countTexts = countByModel(offlineDevices).map(([deviceCodeEn, offLineEn]) =>
      t('netInfo.offlineInfo4', { deviceCodeEn, offLineEn }),
    );
    return t('netInfo.offlineInfo5', { devices: listed(countTexts) });
  };
  const summary = summarise();
  const counts = kinds.filter(({ kind }) => deviceCounts[`total${kind}`]);
  if (!counts.length && !summary) return null;
  return (
    <Card>
      {summary ? <Text style={type.row}>{summary}</Text> : null}
      {counts.length ? (
        <View style={styles.counts}>
          {counts.map(({ kind, icon, name }) => (
            <DeviceCount
              key={kind}
              icon={icon}
              name={t(name)}
              online={deviceCounts[`online${kind}`] ?? 0}
              all={deviceCounts[`total${kind}`]}
            />
          ))}
        </View>
      ) : null}
    </Card>
  );
}

type ReportProps = { report: OfflineReport; onRetry: () => void; onOpen: (device: DeviceRecord) => void };

/**
 * Lists the offline devices by the reason, or says that there are none. Notices say if main devices haven't taken part
 * in the search, and if any device may be installing firmware (`isRiskUnread`).
 */
function Report({ report, onRetry, onOpen }: ReportProps) {
  const { groups, isEstimate, silentMainDevices, time, isRiskUnread } = report;
  const t = I18n.t;
  if (!groups.length) {
    return <Empty icon="chenggong" title={t('netInfo.noneOffline')} text={t('netInfo.noneOfflineText')} />;
  }
  return (
    <>
      {isEstimate || silentMainDevices ? (
        <Notice
          text={isEstimate ? t('netInfo.isEstimate') : t('netInfo.mainMissing', { count: silentMainDevices })}
          action={t('common.retry')}
          onAction={onRetry}
        />
      ) : null}
      {isRiskUnread ? <Notice text={t('deviceUpdate.riskUnread')} /> : null}
      {groups.map(({ fault, devices }) => (
        <FaultCard key={`${fault}`} fault={fault} devices={devices} onOpen={onOpen} />
      ))}
      <Text style={styles.time}>{t('netInfo.diagnosedAt', { time: formatDateTime(time, 'yyyy-MM-dd hh:mm:ss') })}</Text>
    </>
  );
}

const styles = StyleSheet.create({
  counts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 18, rowGap: space.s },
  time: { ...type.note, textAlign: 'center' },
});
