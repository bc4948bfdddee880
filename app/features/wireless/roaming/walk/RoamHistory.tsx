import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { radius, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { WifiEntry } from '#/platform/wifi';
import { setFrequency } from './accessPoints';
import { gainOf, lossOf, pointName, signalsOf } from './changes';
import type { RoamingEvent, RoamingTip } from './RoamingEvent';

const words = (key: string, params?: object) => I18n.t(`netRoaming.${key}`, params);

type Props = {
  allDeviceList: DeviceRecord[];
  historyRoaming: RoamingEvent[];
  /** Without it the tags can only be read. */
  setRoamingTips?: (event: RoamingEvent, tipIndex: number) => void;
  showScanRoamingData: (entries: WifiEntry[]) => void;
};

const Fact = ({ name, value, verdict, isGood }: { name: string; value: string; verdict: string; isGood: boolean }) => (
  <View style={styles.fact}>
    <Text style={type.note}>{name}</Text>
    <Text style={type.label}>{value}</Text>
    <Text style={[type.note, { color: isGood ? tones.success.text : tones.warning.text }]}>{verdict}</Text>
  </View>
);

function Tip({ tip, onPress }: { tip: RoamingTip; onPress: () => void }) {
  return (
    <Press
      role="checkbox"
      aria-checked={tip.isChecked}
      onPress={onPress}
      reach={4}
      style={[styles.tip, tip.isChecked && styles.ticked]}
    >
      {tip.isChecked ? <Iconfont name="dagou" size={16} color={Colors.primary5} /> : null}
      <Text style={[type.text, tip.isChecked && styles.tickedText]}>{tip.value}</Text>
    </Press>
  );
}

const radioOf = (frequency?: number, channel?: number) =>
  [setFrequency(frequency), channel && words('channel', { channel })].filter(Boolean).join(' · ');

/**
 * Shows the phone's change from one access point to the next: the signal before and after, lost pings, and the user's
 * verdict. With `setRoamingTips`, he can still change his verdict.
 */
function Change({ event, ...props }: Omit<Props, 'historyRoaming'> & { event: RoamingEvent }) {
  const { allDeviceList, setRoamingTips, showScanRoamingData } = props;
  const { scanRoamingData: entries, roamingTips = [] } = event;
  const { before, after } = signalsOf(event);
  const gain = gainOf(event);
  const loss = lossOf(event);
  const radios = [radioOf(event.prevFrequency, event.prevChannel), radioOf(event.nextFrequency, event.nextChannel)];
  return (
    <Card>
      <View style={styles.head}>
        <Text role="heading" style={styles.names}>
          {pointName(event.preDirectAP, allDeviceList)} → {pointName(event.directAP, allDeviceList)}
        </Text>
        <Text style={type.note}>{event.timeStampCurrent}</Text>
      </View>
      {radios.some(Boolean) ? <Text style={type.note}>{radios.join(' → ')}</Text> : null}
      <View style={styles.facts}>
        {gain === undefined ? null : (
          <Fact
            name={words('signal')}
            value={`${before} → ${withUnit(`${after}`, 'dBm')}`}
            verdict={gain ? words(gain > 0 ? 'stronger' : 'weaker', { gain: Math.abs(gain) }) : words('asStrong')}
            isGood={gain >= 0}
          />
        )}
        <Fact
          name={words('protLossBack')}
          value={`${loss}`}
          verdict={words(loss ? 'interrupted' : 'uninterrupted')}
          isGood={!loss}
        />
      </View>
      <View style={styles.tips}>
        {roamingTips.map((tip, index) => {
          if (setRoamingTips) return <Tip key={tip.value} tip={tip} onPress={() => setRoamingTips(event, index)} />;
          if (!tip.isChecked) return null;
          // The first verdict is that the phone changed in time, the second that it changed too late.
          return <StatusBadge key={tip.value} text={tip.value} tone={index ? 'warning' : 'success'} />;
        })}
        {entries?.length ? (
          <Press reach={10} onPress={() => showScanRoamingData(entries)}>
            <Text style={styles.more}>{words('heardHere', { count: entries.length })}</Text>
          </Press>
        ) : null}
      </View>
    </Card>
  );
}

/** Each change of access point, the latest first. */
export const RoamHistory = ({ historyRoaming, ...props }: Props) =>
  historyRoaming.length ? (
    [...historyRoaming].reverse().map((event) => <Change key={event.prevMoment} event={event} {...props} />)
  ) : (
    <Empty icon="walk" title={words('noChange')} text={words('noChangeTip')} />
  );

const styles = StyleSheet.create({
  head: { flexDirection: 'row', justifyContent: 'space-between', gap: space.m },
  names: { ...type.name, flex: 1 },
  facts: { flexDirection: 'row', gap: space.l },
  fact: { flex: 1, gap: 2 },
  tips: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.s },
  tip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    minHeight: 36,
    paddingHorizontal: space.m,
    borderWidth: 1,
    borderColor: Colors.line1,
    borderRadius: radius.full,
  },
  ticked: { borderColor: Colors.primary5, backgroundColor: Colors.primary1 },
  tickedText: { color: Colors.primary5, fontWeight: '600' },
  more: { ...type.label, color: Colors.primary5 },
});
