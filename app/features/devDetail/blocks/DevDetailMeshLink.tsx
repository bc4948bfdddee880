import { Image, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { isGivenName } from '#/core/helpers/deviceInfo';
import { I18n, withUnit } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { type BridgeLink, getWirelessBridgeQuality } from '#/model/devices/bridgeQuality';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { deviceKey } from '../common/useDevice';
import { getConnectTime, getMbps } from './linkFigures';

type Link = Partial<Pick<BridgeLink, 'bridgeQuality' | 'bridgeData' | 'rootAp'>>;

type Props = {
  /** Without it, the figures of `item` are shown. */
  network?: NetworkRecord;
  fromNimbo?: boolean;
  item: DeviceRecord & Link;
};

/** The Wi-Fi by which one device repeats another; other links are a mesh. */
const REPEATER_SSID = '@Tolvar-Repeater';

const nameOf = ({ aliasName, serialNumber }: NonNullable<Link['rootAp']>) =>
  isGivenName(aliasName) ? aliasName : serialNumber;

/**
 * Reads the quality of a device's wireless link, and the name of the device at its other end. Returns what `item` says
 * about the link if there is no `network` to ask, or if the link can't be measured.
 */
const readLink = async ({ network, item, fromNimbo = true }: Props): Promise<Link> => {
  if (!network) return item;
  const { code, deviceList } = await getWirelessBridgeQuality(network, [item], fromNimbo);
  const [measuredDevice] = code === 0 ? deviceList : [];
  const link = measuredDevice?.connStatus === '1' ? measuredDevice : item;
  const rootAp = link.rootAp ?? item.rootAp;
  if (!rootAp || rootAp.aliasName) return { ...link, rootAp };
  // On site, a request for a single device doesn't return the name of the link's other end.
  const { data } = await getDeviceInfo(network, fromNimbo, rootAp.serialNumber);
  return { ...link, rootAp: { ...rootAp, aliasName: data?.aliasName ?? '' } };
};

/** Shows how much the link carries in one direction, with an arrow that points up or down. "-" if that isn't known. */
function Rate({ isUp, bytes }: { isUp?: boolean; bytes?: number }) {
  const text = bytes === undefined ? '-' : getMbps(bytes);
  return (
    <View style={styles.line} role="img" aria-label={`${isUp ? '↑' : '↓'} ${text}`}>
      <Iconfont
        name="xia1"
        size={16}
        color={isUp ? Colors.primary5 : Colors.success5}
        style={isUp && { transform: [{ rotate: '180deg' }] }}
      />
      <Text style={type.text}>{text}</Text>
    </View>
  );
}

/**
 * A card with the quality of the wireless link between a device and its network: the device at the other end, its
 * signal, speed and age. "-" stands for what isn't known. If the link is weak, it says what helps. Without a `network`
 * to ask, it shows what `item` says about the link.
 */
export function DevDetailMeshLink(props: Props) {
  const t = I18n.t;
  const { item, fromNimbo = true, network } = props;
  const key = [...deviceKey({ item, fromNimbo }), 'link', network ? 'read' : 'known'];
  const { data = item, isPending } = useRead(key, () => readLink(props));
  const { bridgeQuality: quality, bridgeData: link, rootAp } = data;
  const figures: [key: string, value: string | 0 | undefined][] = [
    ['devDetail.dizao', link?.channf && withUnit(link.channf, 'dBm')],
    ['comonComponents.channalUsageRate', link?.chutil && withUnit(link.chutil, '%')],
    ['comonComponents.signalStrength', link?.rssi && withUnit(link.rssi, 'dBm')],
    ['comonComponents.negociateSpeed', link?.rxrate && withUnit(link.rxrate, 'Mbps')],
    ['devDetail.linkTimeTips', link?.assoctime && getConnectTime(link.assoctime)],
  ];
  return (
    <Card>
      {rootAp || isPending ? (
        <Text style={type.text}>{t('devDetail.zoLinkRootAP', { rootAp: rootAp ? nameOf(rootAp) : '–' })}</Text>
      ) : null}
      <View style={[styles.columns, quality && { backgroundColor: `${quality.color}09` }]}>
        <View style={styles.grade}>
          <Text style={type.note}>
            {t(link?.ssid === REPEATER_SSID ? 'devDetail.zoLinkQuality' : 'devDetail.zoMeshQuality')}
          </Text>
          {quality ? (
            <View style={styles.line}>
              <Text style={[type.title, { color: quality.color }]}>{quality.name}</Text>
              <Image source={quality.rssiImg} style={styles.signal} resizeMode="contain" />
            </View>
          ) : null}
          {/* Not mixed up: the arrow that points up belongs to `flowdown`. */}
          <Rate isUp bytes={link?.flowdown} />
          <Rate bytes={link?.flowup} />
        </View>
        <View style={styles.figures}>
          {figures.map(([name, value]) => (
            <View key={name} style={styles.figure}>
              <Text style={type.note}>{t(name)}</Text>
              <Text style={[type.note, styles.value]}>{value || '-'}</Text>
            </View>
          ))}
        </View>
      </View>
      {quality?.level === 1 ? <Text style={type.text}>{t('devDetail.weakLinkHelp')}</Text> : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  columns: { flexDirection: 'row', flexWrap: 'wrap', gap: space.m, padding: space.m, borderRadius: 12 },
  grade: { flexGrow: 1, gap: space.xs },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  signal: { width: 20, height: 15 },
  figures: {
    flexGrow: 2,
    gap: 6,
    paddingLeft: space.m,
    borderLeftWidth: StyleSheet.hairlineWidth,
    borderColor: Colors.line1,
  },
  figure: { flexDirection: 'row', justifyContent: 'space-between', gap: space.s },
  value: { color: Colors.text1, fontWeight: '600' },
});
