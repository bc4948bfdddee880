import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { size, space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { ShownPort, ShownSocket } from '#/model/switch/panelRows';
import { deviceLinkType } from '#/model/switch/portLinkType';
import { portTitle } from '#/model/switch/portPlace';
import type { SwitchSlot } from '#/services/switch/SwitchPort';
import { SwitchPanel } from './SwitchPanel';

export type ShownSlot = Omit<SwitchSlot, 'data'> & { data: ShownSocket[][] };

type Shared = {
  /** Gets the pressed port. The screen has to mark chosen ports with `isCheck`. */
  selAlias?: (port: ShownPort) => void;
  titleText?: string;
  /** Below the ports. */
  tags?: string;
  /** The port pressed last. Its name stands beside the title. */
  selNewPort?: ShownPort;
  fromNimbo?: boolean;
  /** Each port shows its VLAN. */
  isSetVlan?: boolean;
  /** Of the card around the ports. */
  style?: StyleProp<ViewStyle>;
};

/** "Port 5 (Reception)", with the icon of the connected device if the cloud knows it. */
const PressedPort = ({ port, fromNimbo }: { port: ShownPort; fromNimbo?: boolean }) => {
  const { description, deviceType, bgClass } = port;
  const linked = fromNimbo && deviceType && deviceType !== 'weizhi' ? deviceLinkType(deviceType) : undefined;
  return (
    <View style={styles.pressed}>
      {linked ? <Iconfont name={linked.deviceIconName} size={size.icon} color={bgClass} /> : null}
      <Text numberOfLines={1} style={[type.text, styles.words]}>
        {portTitle(port)}
        {description ? ` (${description})` : ''}
      </Text>
    </View>
  );
};

/**
 * The card around the ports of both panels. Its head is always one line high: the ports must not move while the user
 * presses one after the other.
 */
const Frame = ({ titleText, selNewPort, fromNimbo, tags, style, children }: Shared & { children: ReactNode }) => (
  <Card style={style}>
    <View style={styles.head}>
      <Text role="heading" numberOfLines={1} style={styles.title}>
        {titleText}
      </Text>
      {selNewPort ? <PressedPort port={selNewPort} fromNimbo={fromNimbo} /> : null}
    </View>
    {children}
    {tags ? <Text style={type.note}>{tags}</Text> : null}
  </Card>
);

type OneBoard = Shared & { portList: ShownSocket[][]; sourceImg?: Drawing | null };

/** The panel of a switch with one board, for choosing ports. */
export const PortPickerPanel = ({ portList, sourceImg, ...frame }: OneBoard) => (
  <Frame {...frame}>
    <SwitchPanel rows={portList} onPress={frame.selAlias} chooses vlans={frame.isSetVlan} />
    {sourceImg ? <Picture source={sourceImg} style={styles.picture} /> : null}
  </Frame>
);

const slotStates: Record<string, string> = {
  CARD_WAIT: 'switch.slotWaitTips',
  CONFLICT: 'switch.slotconflictTips',
  NEVER_ONLINE: 'devDetail.unInsertSlot',
};

/**
 * Lets the user choose ports on a large switch that consists of several boards. They stand one below the other, and
 * only those of boards that are online can be pressed.
 */
export const SlotPortPickerPanel = ({ portList, ...frame }: Shared & { portList: ShownSlot[] }) => (
  <Frame {...frame}>
    {portList.map(({ slot, status, data }) => {
      const isOn = status === 'ON';
      return (
        <View key={slot} style={styles.slot}>
          <View style={styles.slotHead}>
            <Text style={type.label}>{I18n.t('switch.slotIs', { slot })}</Text>
            {isOn ? null : <StatusBadge tone="neutral" text={I18n.t(slotStates[status] ?? 'switch.slotOffline')} />}
          </View>
          {data.length ? (
            <SwitchPanel rows={data} onPress={isOn ? frame.selAlias : undefined} chooses vlans={frame.isSetVlan} />
          ) : null}
        </View>
      );
    })}
  </Frame>
);

/** Lets the user choose ports of a switch, on one panel or, for a switch with several boards, on one for each. */
export function SwitchPortPicker({ slots, ...props }: Shared & { slots: ShownSlot[]; sourceImg?: Drawing | null }) {
  const [firstSlot] = slots;
  return firstSlot && slots.length === 1 ? (
    <PortPickerPanel {...props} portList={firstSlot.data} />
  ) : (
    <SlotPortPickerPanel {...props} portList={slots} />
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s, minHeight: size.icon },
  title: { ...type.header, flexShrink: 1 },
  /** Gets the room that the title leaves, and at least enough for "Port 12" with an icon. */
  pressed: {
    flex: 1,
    minWidth: 88,
    flexDirection: 'row',
    justifyContent: 'flex-end',
    alignItems: 'center',
    gap: space.xs,
  },
  words: { flexShrink: 1 },
  slotHead: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  slot: { gap: space.xs },
  picture: { alignSelf: 'center' },
});
