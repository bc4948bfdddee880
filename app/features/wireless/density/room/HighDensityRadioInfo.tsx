import { StyleSheet, Text, View } from 'react-native';
import type { ChartOption } from '#/components/chart/chartPage';
import { Echarts } from '#/components/chart/Echarts';
import { Card } from '#/components/screen/Card';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { formatDateTime } from '#/core/helpers/format';
import { I18n, withUnit } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { bandOf } from './rates';
import type { Radio, Sample } from './service';

const words = (key: string, params?: object) => I18n.t(`HighDensityLumo.${key}`, params);

const BUSY_PERCENT = 50;
const FULL_PERCENT = 80;

type Stop = { offset: number; color: string };

const gradientOf = (colorStops: Stop[]) => ({ type: 'linear', x: 0, y: 0, x2: 0, y2: 1, colorStops });

/** Colours a line by its values. The gradient reaches from the highest to the lowest. */
const lineStops = (values: number[]): Stop[] => {
  const highest = Math.max(...values);
  const lowest = Math.min(...values);
  const offsetOf = (value: number) => Math.min(Math.max((highest - value) / (highest - lowest || 1), 0), 1);
  const fullOffset = offsetOf(FULL_PERCENT);
  const busyOffset = offsetOf(BUSY_PERCENT);
  return [
    { offset: 0, color: Colors.danger5 },
    { offset: fullOffset, color: Colors.danger5 },
    { offset: fullOffset, color: Colors.warning5 },
    { offset: busyOffset, color: Colors.warning5 },
    { offset: busyOffset, color: Colors.success5 },
    { offset: 1, color: Colors.success5 },
  ];
};

const areaColor = gradientOf([
  { offset: 0, color: `${Colors.danger5}66` },
  { offset: 0.8, color: `${Colors.success5}33` },
  { offset: 1, color: `${Colors.success5}00` },
]);

/** Returns a line chart of how busy a radio's channel was during a day, in percent. */
const dayOption = (samples: Sample[]): ChartOption => {
  const values = samples.map(({ utilization }) => utilization);
  const line = {
    type: 'line',
    name: words('utilization'),
    data: values,
    smooth: true,
    connectNulls: true,
    showSymbol: values.length < 2,
    color: gradientOf(lineStops(values)),
    areaStyle: { color: areaColor },
  };
  return {
    animation: false,
    grid: { left: 4, right: 12, top: 24, bottom: 4, containLabel: true },
    tooltip: { trigger: 'axis' },
    xAxis: {
      type: 'category',
      boundaryGap: false,
      data: samples.map(({ updateTime }) => formatDateTime(updateTime, 'hh:mm')),
    },
    yAxis: { type: 'value', name: '%', max: 100, interval: 25 },
    series: values.length ? [line] : [],
  };
};

/** Shows the settings of an access point's radio, and a chart of how busy its channel was during a day. */
const RadioCard = ({ radio }: { radio: Radio }) => {
  const { radioId, channel, pwr, bandwith, ssid, chnlutiList } = radio;
  const facts = [
    labelled(words('channel'), channel),
    labelled(words('powerRate'), withUnit(pwr, '%')),
    labelled(words('bandwidth'), withUnit(bandwith, 'MHz')),
    labelled('SSID', ssid),
  ];
  return (
    <Card title={`${words('radio', { number: radioId })} (${bandOf(radio)})`}>
      <View style={styles.facts}>
        {facts.map((fact) => (
          <Text key={fact} style={type.note}>
            {fact}
          </Text>
        ))}
      </View>
      <Text style={type.label}>{words('utilizationHistory')}</Text>
      {chnlutiList?.length ? (
        <Echarts height={160} option={dayOption(chnlutiList)} />
      ) : (
        <Text style={type.note}>{words(chnlutiList ? 'noHistory' : 'historyUnread')}</Text>
      )}
    </Card>
  );
};

/** Shows an access point's radios, with a day of utilisation. */
export const HighDensityRadioInfo = ({ radioList }: { radioList: Radio[] }) =>
  radioList.map((radio) => <RadioCard key={radio.radioId} radio={radio} />);

const styles = StyleSheet.create({ facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16, rowGap: 2 } });
