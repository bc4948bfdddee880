import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { useInsets } from '#/components/screen/useInsets';
import { hairline, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

export type Way = 'scan' | 'type';

const ways = [
  { way: 'scan', icon: 'saomatianjia', label: 'addDevice.scanCode' },
  { way: 'type', icon: 'shoudongtianjia', label: 'addDevice.typeNumber' },
] as const;

type Props = { value: Way; disabled?: boolean; onChange: (way: Way) => void };

/**
 * Shows two tabs at the foot of the page, for the two ways to add a device: scan its code or type its serial number.
 */
export const WayTabs = ({ value, disabled, onChange }: Props) => (
  <View role="tablist" style={[styles.bar, { paddingBottom: useInsets().bottom }]}>
    {ways.map(({ way, icon, label }) => {
      const color = way === value ? Colors.primary5 : Colors.text2;
      return (
        <Press
          key={way}
          role="tab"
          aria-selected={way === value}
          disabled={disabled}
          onPress={() => onChange(way)}
          style={styles.tab}
        >
          <Iconfont name={icon} color={color} />
          <Text style={[type.note, { color }, way === value && styles.chosen]}>{I18n.t(label)}</Text>
        </Press>
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  bar: { ...hairline, flexDirection: 'row', backgroundColor: Colors.bg3 },
  tab: { flex: 1, alignItems: 'center', gap: 2, paddingVertical: space.s, outlineOffset: -2 },
  chosen: { fontWeight: '600' },
});
