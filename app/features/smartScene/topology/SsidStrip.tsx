/*
 * Draws a horizontally scrolling row of chips, one for each name in `ssids`, followed by an add
 * button if `onAdd` is given. It holds no state: presses go straight to the caller's handlers, and
 * the row changes when the caller passes other props.
 */
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { useInsets } from '#/components/screen/useInsets';
import { hairline, radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = {
  /**
   * Each name is also the React key of its chip, so a name that occurs twice would give two chips
   * the same key.
   */
  ssids: string[];
  /** Left out if the Wi-Fis can't be changed. */
  onOpen?: (ssid: string) => void;
  /**
   * Without it the last button is missing, and an empty list then shows nothing at all.
   */
  onAdd?: () => void;
};

/** Shows a VLAN's Wi-Fis side by side. A press edits a Wi-Fi, and the last button adds one. */
export function SsidStrip({ ssids, onOpen, onAdd }: Props) {
  const { bottom } = useInsets();
  const add = I18n.t('SmartSceneBusinessTopo.addWifi');
  // Hooks have to run at every render, so this early return stands below `useInsets`.
  if (!ssids.length && !onAdd) return null;
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.strip}
      contentContainerStyle={[styles.row, { paddingBottom: Math.max(bottom, space.s) }]}
    >
      {ssids.map((ssid) => (
        <Press key={ssid} disabled={!onOpen} onPress={() => onOpen?.(ssid)} style={styles.chip}>
          <Iconfont name="wifi" size={18} color={Colors.text2} />
          <Text numberOfLines={1} style={styles.name}>
            {ssid}
          </Text>
        </Press>
      ))}
      {onAdd ? (
        <Press onPress={onAdd} aria-label={add} style={styles.chip}>
          <Iconfont name="jia" size={18} color={Colors.primary5} />
          {ssids.length ? null : <Text style={styles.add}>{add}</Text>}
        </Press>
      ) : null}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  strip: { ...hairline, flexGrow: 0, backgroundColor: Colors.bg3 },
  row: { gap: space.s, paddingHorizontal: space.l, paddingTop: space.s },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs,
    minHeight: size.touch,
    minWidth: 60,
    paddingHorizontal: space.m,
    borderRadius: radius.full,
    backgroundColor: Colors.bg1,
  },
  name: { ...type.text, maxWidth: 180 },
  add: { ...type.label, color: Colors.primary5 },
});
