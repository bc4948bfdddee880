import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { Tabs } from '#/components/screen/Tabs';
import { radius, space, tones, type } from '#/components/theme';
import { I18n, withUnit } from '#/core/text/I18n';
import type { BusinessAbnormality, BusinessDetail, BusinessDhcp } from '#/services/cloud/businessMap';

const words = (key: string) => I18n.t(`SmartSceneBusinessTopo.${key}`);

const Detail = ({ name, value, isFew }: { name: string; value?: string; isFew?: boolean }) => (
  <View style={styles.line}>
    <Text style={styles.label}>{words(name)}</Text>
    <Text style={[styles.value, isFew && styles.few]}>{value || '--'}</Text>
  </View>
);

/** Shows which device gives out which addresses, and how many are used. */
function Dhcp({ svi, sn, startIp = '', endIp = '', dhcpUsedNum, runningOutOfDhcp, leaseMins }: Partial<BusinessDhcp>) {
  const leaseTime = leaseMins ? withUnit(leaseMins, I18n.t('common.minute')) : '--';
  const usage = [`${dhcpUsedNum ?? 0}`, runningOutOfDhcp && words('runOut'), `${words('ipLeaseMins')} ${leaseTime}`];
  return (
    <View style={styles.block}>
      <Detail name="ipSvi" value={svi} />
      <Detail name="ipDhcpSn" value={sn} />
      <Detail name="ipDhcp" value={`${startIp} ~ ${endIp}`} />
      <Detail name="ipUsedNum" value={usage.filter(Boolean).join(' · ')} isFew={runningOutOfDhcp} />
    </View>
  );
}

type Props = {
  detail: BusinessDetail;
  startsOnFaults: boolean;
  onOpenFault: (fault: BusinessAbnormality) => void;
};

/**
 * Shows, under two tabs, the addresses that a VLAN's devices get and the faults in the VLAN. A press on a fault opens
 * it.
 */
export function BusinessInfo({ detail: { dhcpInfo, abnormalList }, startsOnFaults, onOpenFault }: Props) {
  const t = I18n.t;
  const [isOnFaults, setOnFaults] = useState(startsOnFaults);
  return (
    <View style={styles.panel}>
      <View style={styles.tabs}>
        <Tabs
          value={isOnFaults ? 1 : 0}
          onChange={(tab) => setOnFaults(tab === 1)}
          tabs={[
            { value: 0, label: t('common.config') },
            { value: 1, label: t('notice.warn'), count: abnormalList.length || undefined },
          ]}
        />
      </View>
      {isOnFaults ? (
        <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.faults}>
          {abnormalList.length ? (
            abnormalList.map((fault, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two faults can be alike
              <Press key={index} onPress={() => onOpenFault(fault)} style={styles.fault}>
                <Text style={styles.name}>{`${t('common.abnormal')} ${index + 1}`}</Text>
                <Text numberOfLines={2} style={type.text}>
                  {fault.desc}
                </Text>
              </Press>
            ))
          ) : (
            <Text style={type.text}>{words('noFault')}</Text>
          )}
        </ScrollView>
      ) : (
        <ScrollView style={styles.config}>
          {dhcpInfo.length ? (
            // biome-ignore lint/suspicious/noArrayIndexKey: they have no name of their own
            dhcpInfo.map((pool, index) => <Dhcp key={index} {...pool} />)
          ) : (
            <Text style={type.text}>{words('noDhcp')}</Text>
          )}
        </ScrollView>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  // High enough for a line that wraps on narrow phones.
  panel: { maxHeight: 168 },
  tabs: { flexShrink: 0 },
  config: { flexGrow: 0, flexShrink: 1 },
  // As high as a fault: once it is repaired, the addresses take its place.
  block: { gap: 2, paddingVertical: space.s },
  line: { flexDirection: 'row', gap: space.s },
  label: { ...type.text, color: tones.neutral.text, width: 88 },
  value: { ...type.text, flex: 1 },
  few: { color: tones.warning.text, fontWeight: '600' },
  faults: { gap: space.s, paddingVertical: space.s },
  fault: {
    width: 220,
    gap: 2,
    padding: space.m,
    borderRadius: radius.tile,
    backgroundColor: tones.warning.ground,
  },
  name: { ...type.label, color: tones.warning.text },
});
