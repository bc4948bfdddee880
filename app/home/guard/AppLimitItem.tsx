/*
 * Draws one tile with an icon, a switch, a name and a note. It keeps no switch position of its
 * own: `isOpen` comes from the parent, and a change goes out through `onItemOpen` as a write. The
 * switch moves when the parent passes a new `isOpen`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Switch } from '#/components/kit/Switch';
import { IconTile } from '#/components/screen/IconTile';
import { radius, shadow, space, type, unusable } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { guardKey } from './useGuarded';

type Props = {
  network: NetworkRecord;
  icon: string;
  name: string;
  /** The current state, shown under the name. */
  subTips: string;
  isOpen: boolean;
  disabled: boolean;
  /**
   * The write follows this promise, and the switch shows that it is loading while the write is
   * busy.
   */
  onItemOpen: (isOn: boolean) => Promise<void>;
  /** Opens more settings. */
  onPress?: () => void;
};

/**
 * Shows a tile with a switch. A press on the switch calls `onItemOpen`, and it moves once the router has the change.
 * With `onPress`, a tap on the tile opens more settings.
 */
export function AppLimitItem({ network, icon, name, subTips, isOpen, disabled, onItemOpen, onPress }: Props) {
  const write = useWrite(onItemOpen, guardKey(network));
  const words = (
    <>
      <View style={styles.texts}>
        <Text style={type.label}>{name}</Text>
        <Text style={type.note}>{subTips}</Text>
      </View>
      {onPress ? <Iconfont name="youbian" size={20} color={Colors.text3} /> : null}
    </>
  );
  // The switch stays outside the `Press`, so using it doesn't also open the further settings.
  return (
    <View style={[styles.item, disabled && unusable]}>
      <View style={styles.head}>
        <IconTile name={icon} size={36} tone={isOpen ? 'primary' : 'neutral'} />
        <Switch
          accessibilityLabel={name}
          value={isOpen}
          disabled={disabled}
          loading={write.isBusy}
          onChange={(isOn) => write.run(isOn)}
        />
      </View>
      {onPress ? (
        <Press disabled={disabled} onPress={onPress} style={styles.words}>
          {words}
        </Press>
      ) : (
        <View style={styles.words}>{words}</View>
      )}
    </View>
  );
}

/**
 * In a row that wraps, 40% lets two tiles stand side by side, as a third would need 120%.
 * `flexGrow` then shares out the rest of the width, so a single tile in the last row fills it.
 */
const styles = StyleSheet.create({
  item: {
    flexBasis: '40%',
    flexGrow: 1,
    gap: space.s,
    padding: space.m,
    borderRadius: radius.card,
    backgroundColor: Colors.bg3,
    ...shadow.card,
  },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  words: { flexDirection: 'row', alignItems: 'center', minHeight: 40 },
  texts: { flex: 1, gap: 1 },
});
