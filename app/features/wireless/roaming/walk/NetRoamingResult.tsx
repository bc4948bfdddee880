import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Screen } from '#/components/screen/Screen';
import { StatCard } from '#/components/screen/StatCard';
import { space, type } from '#/components/theme';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { WifiEntry } from '#/platform/wifi';
import { isSmooth, lossOf } from './changes';
import { RoamHistory } from './RoamHistory';
import { ScanSheet } from './ScanSheet';

const words = (key: string, params?: object) => I18n.t(`netRoaming.${key}`, params);

/**
 * Shows the result of a walk through the building: how often the phone changed to another access point, how many pings
 * were lost, and each change.
 */
export default function NetRoamingResult({ route }: ScreenProps<'NetRoamingResult'>) {
  const { title, allDeviceList, historyRoaming, countNumRoaming = 0 } = route.params;
  useHeader({ title });
  const [heardWifis, showHeardWifis] = useState<WifiEntry[]>([]);
  const lostPings = historyRoaming.reduce((sum, event) => sum + lossOf(event), 0);
  const roughCount = historyRoaming.filter((event) => !isSmooth(event)).length;
  return (
    <Screen>
      <ResultHeader
        tone={roughCount ? 'warning' : 'success'}
        title={roughCount ? words('rough', { count: roughCount, all: historyRoaming.length }) : words('smooth')}
      />
      <View style={styles.figures}>
        <StatCard label={words('countText')} value={countNumRoaming} />
        <StatCard label={words('protLossBack')} value={lostPings} tone={lostPings ? 'warning' : 'success'} />
      </View>
      <Text role="heading" style={type.header}>
        {words('roamingRecodeText')}
      </Text>
      <RoamHistory allDeviceList={allDeviceList} historyRoaming={historyRoaming} showScanRoamingData={showHeardWifis} />
      <ScanSheet currentScanRoamingData={heardWifis} closeRoamModal={() => showHeardWifis([])} />
    </Screen>
  );
}

const styles = StyleSheet.create({ figures: { flexDirection: 'row', gap: space.m } });
