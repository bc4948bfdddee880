/*
 * Draws a sideways scrolling strip of tabs: the map of devices first, then one tab for each
 * business in the list. The component doesn't keep the choice itself. The parent passes `vlan` in
 * and hears of a press through `onChange`, so a tab looks chosen only once the parent has passed
 * the new value back. The VLAN's number identifies a tab throughout: for the choice, for the React
 * key and for the position that the strip notes.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { useTabStrip } from '#/components/screen/useTabStrip';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { BusinessMapEntry } from '#/services/cloud/businessMap';
import { isFaulty } from './businessMap';

type Props = {
  businesses: BusinessMapEntry[];
  /** The chosen VLAN. Undefined for the map of devices. */
  vlan?: number;
  /**
   * Gets undefined for the map of devices, the same value that `vlan` has while that map is shown.
   */
  onChange: (vlan?: number) => void;
  /**
   * Without it, the strip ends after the tabs and has no button.
   */
  onAdd?: () => void;
};

/**
 * The tab for the map of devices leaves out `vlan` and `hasFault`, so it matches an undefined
 * choice and has no warning sign.
 */
type Tab = { title: string; note: string; vlan?: number; hasFault?: boolean };

/**
 * Lets the user choose what the map shows: all devices, or one of the VLANs. VLANs with a fault have a warning sign.
 * The last button adds a network.
 */
export function BusinessTabs({ businesses, vlan, onChange, onAdd }: Props) {
  const t = I18n.t;
  // A part of the previous tab stays visible, so that the user can go back to it.
  const { strip, noteOffset } = useTabStrip(vlan, space.xxl * 2);
  // `Number` turns a `vlanId` of '30' into 30, which the strict comparison with `vlan` below
  // needs. Two entries with the same VLAN would also share a React key, so each VLAN may occur
  // once.
  const tabs: Tab[] = [
    { title: t('NetInfoDetail.realTopo'), note: t('SmartSceneBusinessTopo.devConnect') },
    ...businesses.map((business) => ({
      title: `VLAN ${business.vlanId}`,
      note: business.desc,
      vlan: Number(business.vlanId),
      hasFault: isFaulty(business),
    })),
  ];
  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.strip}
      contentContainerStyle={styles.row}
    >
      <View role="tablist" style={styles.tabs}>
        {tabs.map((tab) => {
          // Also holds when both sides are undefined, which is how the map of devices becomes the
          // chosen tab.
          const isChosen = tab.vlan === vlan;
          // The label leaves out what is empty: VLAN 30 with the note 'Guests' and no fault reads
          // 'VLAN 30, Guests'.
          return (
            <Press
              key={tab.vlan ?? 'devices'}
              role="tab"
              aria-selected={isChosen}
              aria-label={[tab.title, tab.note, tab.hasFault && t('common.abnormal')].filter(Boolean).join(', ')}
              onPress={() => onChange(tab.vlan)}
              onLayout={noteOffset(tab.vlan)}
              style={[styles.tab, isChosen && styles.chosen]}
            >
              <View style={styles.head}>
                <Text style={[type.label, isChosen && styles.chosenText]}>{tab.title}</Text>
                {tab.hasFault ? <Iconfont name="alert-circle" size={16} color={Colors.warning5} /> : null}
              </View>
              <Text numberOfLines={1} style={type.note}>
                {tab.note}
              </Text>
            </Press>
          );
        })}
      </View>
      {onAdd ? (
        <Press onPress={onAdd} style={[styles.tab, styles.add]}>
          <Iconfont name="jia" size={20} color={Colors.primary5} />
          <Text style={[type.label, styles.chosenText]}>{t('SmartSceneBusinessTopo.addBusiness')}</Text>
        </Press>
      ) : null}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0, marginHorizontal: -space.l },
  row: { gap: space.s, paddingHorizontal: space.l, paddingVertical: space.s },
  tabs: { flexDirection: 'row', gap: space.s },
  tab: {
    minHeight: 52,
    maxWidth: 160,
    justifyContent: 'center',
    paddingHorizontal: space.m,
    borderWidth: 1,
    borderColor: Colors.line2,
    borderRadius: radius.tile,
    backgroundColor: Colors.bg3,
  },
  chosen: { borderColor: Colors.primary5, backgroundColor: Colors.primary1 },
  chosenText: { color: Colors.primary5 },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  add: { flexDirection: 'row', alignItems: 'center', gap: space.xs, borderStyle: 'dashed' },
});
