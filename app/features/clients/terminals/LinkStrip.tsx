import type { ReactNode } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { SignalBars } from '#/components/screen/SignalBars';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { getStaInfoByDeviceSn } from '#/services/cloud/clients';
import { callInTenant } from '#/services/cloud/tenants';
import { MakerTile } from './ClientRow';
import type { Signal } from './display';

/** Reads the device that a client is connected to, and how many clients it has. */
const readParent = async (network: NetworkRecord, fromNimbo: boolean, sn: string) => {
  const { code, msg, data } = await getDeviceInfo(network, fromNimbo, sn, network.masterList?.[0]);
  if (code !== 0 || !data) return { success: false, msg };
  if (!fromNimbo) return { device: data, count: data.staNum };
  const reply = await callInTenant(network, () => getStaInfoByDeviceSn([sn]));
  return { device: data, count: reply.success ? reply.dataList?.[0]?.total : undefined };
};

type Props = NetworkTarget & {
  client: StaInfo;
  name: string;
  signal?: Signal;
  /** Says below the bars how good the signal is, for pages that don't say it elsewhere. */
  namesSignal?: boolean;
};

/**
 * Shows a client beside the device that it is connected to, with the signal between them and how many clients that
 * device has.
 */
export function LinkStrip({ client, name, network, fromNimbo, signal, namesSignal }: Props) {
  const { sn: parentSn = '' } = client;
  const { data, isError } = useRead(['clientParent', network.lnid, `${fromNimbo}`, parentSn], () =>
    readParent(network, fromNimbo, parentSn),
  );
  const parent = data?.device && transformDeviceInfo(data.device, fromNimbo);
  return (
    <Card>
      <View style={styles.strip}>
        <End name={parent?.devname ?? I18n.t('utils.wirelessAp')}>
          {parent ? (
            <Image source={deviceTypeImg(parent.deviceTypeName)} resizeMode="contain" style={styles.picture} />
          ) : (
            <IconTile name="access-point" tone="neutral" />
          )}
          {data?.count !== undefined ? (
            <View style={styles.badge}>
              <Text style={styles.count} aria-label={I18n.t('netInfo.clientCount', { count: data.count })}>
                {data.count}
              </Text>
            </View>
          ) : null}
        </End>
        <View>
          <View style={styles.link}>
            <View style={styles.line} />
            {signal ? (
              <View style={styles.frame}>
                <SignalBars level={signal.level} />
              </View>
            ) : null}
            <View style={styles.line} />
          </View>
          {signal && namesSignal ? (
            <Text style={[styles.quality, signal.level === 1 && styles.weak]}>{signal.text}</Text>
          ) : null}
        </View>
        <End name={name}>
          <MakerTile client={client} fromNimbo={fromNimbo} size={44} />
        </End>
      </View>
      {isError && !data ? <Text style={styles.fault}>{I18n.t('netInfo.getUplinkApFail')}</Text> : null}
    </Card>
  );
}

const End = ({ name, children }: { name: string; children: ReactNode }) => (
  <View style={styles.end}>
    <View>{children}</View>
    <Text numberOfLines={2} style={styles.name}>
      {name}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  strip: { flexDirection: 'row', justifyContent: 'center', minHeight: 78 },
  end: { flex: 1, alignItems: 'center', gap: space.s },
  picture: { width: 44, height: 44 },
  badge: {
    position: 'absolute',
    top: -6,
    right: -10,
    minWidth: 20,
    alignItems: 'center',
    paddingHorizontal: 5,
    paddingVertical: 2,
    borderRadius: radius.full,
    backgroundColor: Colors.primary5,
  },
  count: { ...type.note, color: Colors.bg3, fontWeight: '600' },
  link: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center', height: 44 },
  quality: { ...type.note, color: Colors.text2, marginTop: space.s, fontWeight: '600', textAlign: 'center' },
  weak: { color: Colors.danger5 },
  line: { width: 20, height: 2, backgroundColor: Colors.text4 },
  frame: { padding: 6, borderWidth: 1, borderRadius: radius.badge, borderColor: Colors.text4 },
  name: { ...type.note, color: Colors.text1, textAlign: 'center' },
  fault: { ...type.note, color: Colors.text2, textAlign: 'center' },
});
