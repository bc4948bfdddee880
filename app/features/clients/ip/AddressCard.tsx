import { StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Phrase } from '#/components/screen/Phrase';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type Tone, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { CellClient, IpAddressCell } from './ipCells';
import { WordButton } from './WordButton';

const clientIcons: Record<string, string | undefined> = {
  PC: 'pc_new',
  CAMERA: 'camera1',
  NVR: 'nvr',
  SERVER: 'serverNew',
  PRINTER: 'printerNew',
  SWITCH: 'switch_new',
  AP: 'ap',
  AC: 'ac_new',
  BRIDGE: 'bridgeNew',
};
const clientIconOf = (clientType = '') => clientIcons[clientType] ?? 'peizhi_new';

type State = { key: string; tone: Tone };

/** Returns what to say of an address, and in which tone. */
const stateOf = ({ status, warnStatus, isbinded }: IpAddressCell, isStatic: boolean): State | undefined => {
  if (warnStatus === 'iparpdiff') return { key: 'bindDiff', tone: 'warning' };
  if (warnStatus === 'unbindBlock') return { key: 'unbindBlock', tone: 'warning' };
  if (status === 'conflict') return { key: 'ipConfict', tone: 'danger' };
  if (status === 'unUsed') return { key: 'unUsed', tone: 'neutral' };
  if (isStatic) return undefined;
  if (!isbinded) return { key: 'unbinded', tone: 'neutral' };
  return status === 'online' ? { key: 'bindedOnline', tone: 'success' } : { key: 'bindedOffline', tone: 'neutral' };
};

const Line = ({ name, value }: { name: string; value?: string }) => (
  <Text style={type.text}>
    <Phrase
      text="common.labelled"
      params={{ label: I18n.t(`IpManageShowStatus.${name}`), value: value || '--' }}
      marks={{ label: styles.name }}
    />
  </Text>
);

type ClientActions = {
  /** This and the next are missing if the user may only look. */
  onRename?: (client: CellClient) => void;
  onChooseType?: (client: CellClient) => void;
  onOpenSwitch: (sn: string) => void;
};

/**
 * Shows a client that uses an IP address, and where it is connected: its Wi-Fi, or the port of a switch, which a press
 * opens. Buttons rename the client and set what kind of device it is.
 */
export function IpClientLines({
  client,
  onRename,
  onChooseType,
  onOpenSwitch,
}: { client: CellClient } & ClientActions) {
  const t = I18n.t;
  const { mac, bindType, linkedSsidInfo = [], linkedSwInfo = [] } = client;
  const isDevice = client.type === 'DEVICE';
  const isWireless = client.type === 'WIRELESS_STA';
  const switchPorts = isDevice || isWireless ? [] : linkedSwInfo;
  const ssids = [...new Set(linkedSsidInfo.map(({ ssid }) => ssid || '--'))];
  return (
    <View style={styles.client}>
      <IconTile name={clientIconOf(client.clientType)} size={40} />
      <View style={styles.lines}>
        <View style={styles.head}>
          <Text style={[type.name, styles.alias]}>{client.clientAlias || '--'}</Text>
          {bindType ? (
            <StatusBadge text={t(`IpManageShowStatus.${bindType === 'ARP' ? 'arpBind' : 'ipBind'}`)} tone="primary" />
          ) : null}
        </View>
        {isDevice ? <Line name="devName" value={client.deviceName} /> : null}
        {isDevice ? <Line name="devSn" value={client.deviceSn} /> : null}
        {isDevice || mac ? <Line name={isDevice ? 'devMac' : 'staMac'} value={mac && macText(mac)} /> : null}
        {isWireless && ssids.length ? <Line name="linkedSsid" value={listed(ssids)} /> : null}
        {switchPorts.map(({ sn = '', port = '' }) => (
          <View key={`${sn}${port}`} style={styles.head}>
            <Text style={[type.text, styles.name]}>{t('IpManageShowStatus.linkedSwPort')}</Text>
            <Press disabled={!sn} onPress={() => onOpenSwitch(sn)} reach={10}>
              <Text style={styles.link}>{`${sn || '--'} / ${port || '--'}`}</Text>
            </Press>
          </View>
        ))}
        <View style={styles.actions}>
          {onRename ? <WordButton text={t('accessControl.rename')} onPress={() => onRename(client)} /> : null}
          {mac && onChooseType ? (
            <WordButton text={t('IpManageDetail.changeStaType')} onPress={() => onChooseType(client)} />
          ) : null}
        </View>
      </View>
    </View>
  );
}

type Props = ClientActions & {
  cell: IpAddressCell;
  /** The address is set on the client, not given out by DHCP. */
  isStatic: boolean;
  /** The action that its binding allows now. */
  binding?: { label: string; onPress: () => void };
  isBusy: boolean;
};

/** Shows an IP address with its state and its clients. A button binds the address to its client, or unbinds it. */
export function AddressCard({ cell, isStatic, binding, isBusy, ...actions }: Props) {
  const state = stateOf(cell, isStatic);
  return (
    <Card
      title={cell.ip}
      badge={state ? <StatusBadge text={I18n.t(`IpManageShowStatus.${state.key}`)} tone={state.tone} /> : undefined}
    >
      {cell.staList.map((client, index) => (
        <IpClientLines key={client.mac ?? index} client={client} {...actions} />
      ))}
      {binding ? (
        <Button disabled={isBusy} onPress={binding.onPress}>
          {binding.label}
        </Button>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  client: { flexDirection: 'row', gap: space.m },
  lines: { flex: 1, minWidth: 0, gap: 2 },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.s },
  alias: { flexShrink: 1 },
  name: { color: Colors.text2 },
  link: { ...type.text, color: Colors.primary5, textDecorationLine: 'underline' },
  actions: { flexDirection: 'row', gap: space.l },
});
