import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Text as SvgText } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { BarOverlappingChart } from '../chart/BarOverlappingChart';
import { Chart, type ChartFocus } from '../chart/Chart';
import { DataLine } from '../chart/DataLine';
import { FocusLine } from '../chart/FocusLine';
import { BarSign, LineSign, SignGroup } from '../chart/legend';
import { Pie, type PieFocus } from '../chart/Pie';
import { XAxis } from '../chart/XAxis';
import { YAxis } from '../chart/YAxis';
import { usePageWidth } from '../pageWidth';
import { useControlName } from '../screen/fieldContext';
import { Segments } from '../screen/Segments';
import { BarList } from '../spare/BarList';
import { space, type } from '../theme';
import { dayOfClients } from './dayOfClients';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/** From edge to edge of a card. */
const useCardWidth = () => usePageWidth() - 2 * space.l;
const qualityColors = [Colors.success5, Colors.primary5, Colors.warning3, Colors.danger5];
const qualityNames = () => [
  words('Very good', '很好'),
  words('Good', '良好'),
  words('Poor', '较差'),
  words('Bad', '差'),
];
const maxClients = 150;
const numbersUpTo = (max: number) => Array.from({ length: max + 1 }, (_, value) => value);
const clientsHeight = (clients: number) => clients / maxClients;
const scoreHeight = ({ score }: { score: number }) => score / 100;

const periods: Record<Period, typeof dayOfClients> = {
  day: dayOfClients,
  moment: dayOfClients.slice(40, 41),
  nothing: [],
};
type Period = 'day' | 'moment' | 'nothing';

/** How well the clients were served over a day. The user touches a moment to read its numbers. */
function Experience() {
  const [period, setPeriod] = useState<Period>('day');
  const [focus, setFocus] = useState<ChartFocus>();
  const records = periods[period];
  const record = focus && records[focus.index];
  const choosePeriod = (newPeriod: Period) => {
    setPeriod(newPeriod);
    setFocus(undefined);
  };
  return (
    <>
      <Segments<Period>
        options={[
          { value: 'day', label: words('One day', '一天') },
          { value: 'moment', label: words('One moment', '一个时刻') },
          { value: 'nothing', label: words('Nothing', '无数据') },
        ]}
        value={period}
        onChange={choosePeriod}
      />
      <View style={styles.wide}>
        <Chart
          width={useCardWidth()}
          height={220}
          data={records}
          xOffset={0.5}
          accessibilityLabel={useControlName()}
          onFocus={setFocus}
        >
          <XAxis data={records.map(({ time }) => time)} minDistance={40} />
          <YAxis data={numbersUpTo(maxClients)} minStep={25} title={words('Clients', '终端数')} />
          <YAxis data={numbersUpTo(100)} minStep={25} position="right" />
          <BarOverlappingChart
            data={records.map(({ counts }) => counts)}
            colors={qualityColors}
            calcYPosition={clientsHeight}
          />
          <DataLine data={records} color={Colors.text1} calcYPosition={scoreHeight} />
          {record ? <FocusLine data={records} index={focus.index} /> : null}
        </Chart>
      </View>
      <SignGroup>
        {qualityNames().map((name, index) => (
          <BarSign key={name} color={qualityColors[index] as string}>
            {record ? `${name} ${record.counts[index]}` : name}
          </BarSign>
        ))}
        <LineSign color={Colors.text1}>{words('Score', '评分')}</LineSign>
      </SignGroup>
      <Text style={styles.moment}>
        {record
          ? `${record.time} · ${words('Score', '评分')} ${record.score}`
          : words('Touch the chart to read one moment.', '触摸图表查看某一时刻。')}
      </Text>
    </>
  );
}

/** Clients of each floor: on 5 GHz, on 2.4 GHz. */
const clientsByFloor = [
  [31, 12],
  [44, 9],
  [38, 15],
  [12, 4],
];
const floorHeight = (clients: number) => clients / 50;
const bandColors = [Colors.primary5, '#9DBDF5'];

/** The clients of each floor and band as bars side by side. */
const Floors = () => (
  <>
    <View style={styles.wide}>
      <Chart
        width={useCardWidth()}
        height={180}
        data={clientsByFloor}
        xOffset={0.5}
        accessibilityLabel={useControlName()}
      >
        <XAxis data={['1', '2', '3', '4'].map((floor) => words(`Floor ${floor}`, `${floor} 楼`))} />
        <YAxis data={numbersUpTo(50)} minStep={10} />
        <BarList data={clientsByFloor} colors={bandColors} calcYPosition={floorHeight} />
      </Chart>
    </View>
    <SignGroup>
      {['5 GHz', '2.4 GHz'].map((band, index) => (
        <BarSign key={band} color={bandColors[index] as string}>
          {band}
        </BarSign>
      ))}
    </SignGroup>
  </>
);

/** How many devices are online, as a pie. The user presses a slice to read it. */
function Devices() {
  const [focus, setFocus] = useState<PieFocus>();
  return (
    <View style={styles.pie}>
      <Pie
        focus={focus}
        onFocus={setFocus}
        addons={
          <>
            <SvgText textAnchor="middle" y={4} fontSize={20} fontWeight="700" fill={Colors.text0}>
              {31}
            </SvgText>
            <SvgText textAnchor="middle" y={18} fontSize={10} fill={Colors.text2}>
              {words('devices', '台设备')}
            </SvgText>
          </>
        }
      >
        <Pie.Value value={27} color={Colors.success5}>
          {words('Online', '在线')}
        </Pie.Value>
        <Pie.Value value={3} color={Colors.danger5}>
          {words('Offline', '离线')}
        </Pie.Value>
        <Pie.Value value={1} color={Colors.text4}>
          {words('Never online', '从未上线')}
        </Pie.Value>
      </Pie>
      <Text style={styles.slice}>{focus?.label ?? words('Press a slice to read it.', '点击扇区查看。')}</Text>
    </View>
  );
}

/** Shows bar, line and pie charts that are drawn without a web page. */
export default function ChartDemo() {
  return (
    <DemoScreen title={words('Charts', '图表')}>
      <Sample title={words('Client experience, one day', '终端体验，一天')}>
        <Experience />
      </Sample>
      <Sample title={words('Clients by floor and band', '各楼层各频段终端')}>
        <Floors />
      </Sample>
      <Sample title={words('Devices', '设备')}>
        <Devices />
      </Sample>
    </DemoScreen>
  );
}

const styles = StyleSheet.create({
  wide: { marginHorizontal: -space.l, alignItems: 'center' },
  pie: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  slice: { ...type.text, flex: 1 },
  moment: { ...type.note, textAlign: 'center' },
});
