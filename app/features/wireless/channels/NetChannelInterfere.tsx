import { useMemo, useState } from 'react';
import { Text } from 'react-native';
import { Echarts } from '#/components/chart/Echarts';
import {
  type CurveTab,
  curveTabs,
  type InterfereScanEntry,
  interferenceCurves,
} from '#/components/chart/interferenceCurves';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Card } from '#/components/screen/Card';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { Tabs } from '#/components/screen/Tabs';
import { type Tone, type } from '#/components/theme';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** What could not be read counts as nothing heard. */
const parse = (text: string): InterfereScanEntry[] => {
  try {
    const list = JSON.parse(text);
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
};

const firstTab = (accessType?: string): CurveTab =>
  accessType === '5G' ? '5.8G' : accessType === '5.2G' ? '5.2G' : '2.4G';

const levelOf = (share: number): [tone: Tone, text: string] =>
  share >= 80
    ? ['danger', 'NetCheck.block']
    : share >= 60
      ? ['warning', 'NetCheck.busy']
      : ['success', 'NetCheck.better'];

const optionOf = (tab: CurveTab, scan: InterfereScanEntry[], mainSsid?: string) => {
  const { series, labels, top } = interferenceCurves(tab, scan, mainSsid);
  return {
    grid: { left: 8, right: 12, top: 28, bottom: 8, containLabel: true },
    xAxis: { type: 'category', boundaryGap: false, data: labels, axisTick: { show: false } },
    yAxis: { type: 'value', min: -100, max: top, name: 'dBm' },
    series: series.map(({ name, ssid, color, data }) => ({
      type: 'line',
      name,
      smooth: 0.5,
      connectNulls: true,
      symbol: 'none',
      lineStyle: { color, width: 2 },
      itemStyle: { color },
      data,
      markPoint: {
        symbol: 'rect',
        symbolSize: 1,
        symbolOffset: [0, 3],
        data: [
          {
            type: 'max',
            // "{c}" in a name would be read as one of the chart's marks.
            name: ssid.replaceAll('{', '{\u200B'),
            label: {
              show: true,
              position: 'top',
              formatter: '{b}',
              color,
              fontSize: 10,
              width: 90,
              overflow: 'truncate',
            },
          },
        ],
      },
    })),
  };
};

/** The Wi-Fis that the phone heard at one spot, and on which channels they lie over each other. */
export default function NetChannelInterfere({ route }: ScreenProps<'NetChannelInterfere'>) {
  const { scanResult, connectApInfo, network } = route.params;
  const scan = useMemo(() => parse(scanResult), [scanResult]);
  const [tab, setTab] = useState(() => firstTab(connectApInfo?.accessType));
  const option = useMemo(() => optionOf(tab, scan, network.mainSsid), [tab, scan, network.mainSsid]);
  useHeader({ title: I18n.t('NetCheck.channelDisturbance'), subtitle: network.mainSsid });
  const band = connectApInfo?.accessType?.startsWith('5') ? 1 : 0;
  const partOf = (text?: string) => `${text ?? ''}`.split(',')[band]?.replace('null', '') ?? '';
  const share = partOf(connectApInfo?.chutil);
  const [tone, text] = levelOf(Number(share));
  return (
    <Screen>
      {connectApInfo?.serialNumber ? (
        <Rows>
          <DeviceRow
            device={connectApInfo}
            notes={[network.mainSsid, `${I18n.t('NetCheck.channel2')} ${partOf(connectApInfo.channel) || '–'}`]}
            badge={
              share ? (
                <StatusBadge tone={tone} text={`${I18n.t('NetCheck.utilization')} ${share} % · ${I18n.t(text)}`} />
              ) : undefined
            }
          />
        </Rows>
      ) : null}
      <Card>
        <Tabs tabs={curveTabs.map((value) => ({ value, label: value }))} value={tab} onChange={setTab} />
        <Echarts key={tab} height={280} option={option} />
        <Text style={type.note}>{I18n.t('NetCheck.curvesNote')}</Text>
      </Card>
    </Screen>
  );
}
