import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { radius, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { KindCounts } from './community';
import { deviceStates } from './deviceState';

const looks = {
  building: { icon: 'menjin', label: 'SmartCommunity.guardTotal', color: Colors.primary5, ground: Colors.primary1 },
  monitor: {
    icon: 'camera1',
    label: 'SmartCommunity.monitorTotal',
    color: tones.success.text,
    ground: Colors.success10,
  },
  gate: { icon: 'gate', label: 'SmartCommunity.gateTotal', color: '#6B3FC0', ground: '#F0EAFB' },
} as const;

type Props = NetworkTarget & { kinds: KindCounts[] };

/**
 * Shows how many doors, cameras and gates a residential area has, and how many of them are online. A press lists them.
 */
export const CountBlocks = ({ network, fromNimbo, kinds }: Props) => (
  <ScrollView
    horizontal
    showsHorizontalScrollIndicator={false}
    style={styles.strip}
    contentContainerStyle={styles.blocks}
  >
    {kinds.map(({ detailType, total, states }) => {
      const { icon, label, color, ground } = looks[detailType];
      return (
        <Press
          key={detailType}
          onPress={() => navigate('CommunityItemList', { network, fromNimbo, detailType })}
          style={[styles.block, { backgroundColor: ground }]}
        >
          <View style={styles.head}>
            <Text style={[type.figure, { color }]}>{total}</Text>
            <Iconfont name={icon} size={28} color={color} />
          </View>
          <Text style={type.label}>{I18n.t(label)}</Text>
          <View style={styles.states}>
            {deviceStates().map(({ name, tone }, index) => (
              <View key={name} style={styles.state}>
                <View style={[styles.dot, { backgroundColor: tone === 'neutral' ? Colors.text3 : tones[tone].text }]} />
                <Text style={type.note}>{labelled(name, states[index])}</Text>
              </View>
            ))}
          </View>
          <View style={styles.way}>
            <Text style={[type.label, { color }]}>{I18n.t('SmartCommunity.lookDetail')}</Text>
            <Iconfont name="youbian" size={18} color={color} />
          </View>
        </Press>
      );
    })}
  </ScrollView>
);

const styles = StyleSheet.create({
  strip: { flexGrow: 0, marginHorizontal: -space.l },
  blocks: { gap: space.m, paddingHorizontal: space.l },
  block: { width: 148, gap: space.s, padding: space.m, borderRadius: radius.card },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  states: { flex: 1, gap: 2 },
  state: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  way: { flexDirection: 'row', alignItems: 'center', minHeight: 28 },
});
