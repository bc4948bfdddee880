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

/** Shows how the phone changed from one access point to the next. */
export default function NetRoamingResult({ route }: ScreenProps<'NetRoamingResult'>) {
  const { title, allDeviceList, historyRoaming, countNumRoaming = 0 } = route.params;
  useHeader({ title });
  const [heard, showHeard] = useState<WifiEntry[]>([]);
  const loss = historyRoaming.reduce((sum, event) => sum + lossOf(event), 0);
  const rough = historyRoaming.filter((event) => !isSmooth(event)).length;
  return (
    <Screen>
      <ResultHeader
        tone={rough ? 'warning' : 'success'}
        title={rough ? words('rough', { count: rough, all: historyRoaming.length }) : words('smooth')}
      />
      <View style={styles.figures}>
        <StatCard label={words('countText')} value={countNumRoaming} />
        <StatCard label={words('protLossBack')} value={loss} tone={loss ? 'warning' : 'success'} />
      </View>
      <Text role="heading" style={type.header}>
        {words('roamingRecodeText')}
      </Text>
      <RoamHistory allDeviceList={allDeviceList} historyRoaming={historyRoaming} showScanRoamingData={showHeard} />
      <ScanSheet currentScanRoamingData={heard} closeRoamModal={() => showHeard([])} />
    </Screen>
  );
}

const styles = StyleSheet.create({ figures: { flexDirection: 'row', gap: space.m } });
