import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActivityIndicatorText } from '#/components/screen/ActivityIndicatorText';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { getWirelessBridgeQuality } from '#/model/devices/bridgeQuality';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { homeTopologyKey } from '../homes/useHomeState';
import { type DeviceNote, HomeTopologyDiagram } from './HomeTopologyDiagram';
import { type HomeTopoNode, type HomeTree, knownHomeTree, readHomeTree } from './homeTree';

type Props = NetworkTarget & {
  /** The clients. Each is counted at the device with its `sn`. */
  userList?: StaInfo[];
};

const NoDevices = () => (
  <View style={[styles.box, styles.empty]}>
    <View style={styles.disc}>
      <Iconfont name="xaingmumingche" size={30} color={Colors.text3} />
    </View>
    <Text style={type.text}>{I18n.t('project.noDevice')}</Text>
  </View>
);

function Tree({ tree, isAllOffline, width, ...props }: Props & HomeTree & { width: number }) {
  const { network, fromNimbo, userList } = props;
  const { deviceList = [], lnid } = network;
  const links = useRead(homeTopologyKey({ lnid }, 'links', `${isAllOffline}`), async () =>
    isAllOffline ? [] : (await getWirelessBridgeQuality(network, deviceList, true)).deviceList,
  );

  // Merges notes that arrive at different times. The record has a device's new name before the cloud's tree does.
  const notes = new Map<string | undefined, DeviceNote>();
  const add = (sn: string | undefined, note: DeviceNote) => notes.set(sn, { ...notes.get(sn), ...note });
  for (const { serialNumber, aliasName } of deviceList) add(serialNumber, { name: aliasName });
  for (const { serialNumber, bridgeQuality, bridgeData, firstOnLineTime } of links.data ?? []) {
    add(serialNumber, { bridgeQuality, bridgeData, createTime: Number(firstOnLineTime) });
  }
  for (const { sn } of userList ?? []) add(sn, { staNum: (notes.get(sn)?.staNum ?? 0) + 1 });

  const open = ({ deviceSn }: HomeTopoNode) => {
    const item = deviceList.find(({ serialNumber }) => serialNumber === deviceSn);
    if (!item) return;
    trackEvent(eventRecords.evClickTopoDevice, { productClass: item.productClass }, { network });
    navigate('WimDetailInfo', { network, fromNimbo, item, localOnly: !fromNimbo, index: deviceSn });
  };
  return <HomeTopologyDiagram topoData={tree} notes={notes} gotoDeivceCallBack={open} width={width} />;
}

function ReadTree(props: Props) {
  const { network } = props;
  const [width, setWidth] = useState(0);
  const { data } = useRead(homeTopologyKey(network, 'tree'), () => readHomeTree(network));
  // Shows the record's tree until the cloud answers. It is usually right.
  const shown = data ?? (network.deviceList?.length ? knownHomeTree(network) : undefined);
  return (
    <View style={[styles.box, styles.tree]}>
      <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
        {shown && width ? (
          <Tree {...props} {...shown} width={width} />
        ) : (
          <View style={styles.loading}>
            <ActivityIndicatorText text={I18n.t('NetInfoDetail.initData')} />
          </View>
        )}
      </View>
    </View>
  );
}

/** Each network needs its own `key`. */
export const HomeTopologyCard = (props: Props) => {
  const { layers, totalCount } = props.network;
  return layers || totalCount ? <ReadTree {...props} /> : <NoDevices />;
};

const styles = StyleSheet.create({
  box: { borderRadius: 15, overflow: 'hidden', backgroundColor: Colors.bg3 },
  loading: { height: 188, justifyContent: 'center' },
  tree: { padding: space.m },
  empty: { height: 206, alignItems: 'center', justifyContent: 'center', gap: 12 },
  disc: {
    width: 58,
    height: 58,
    borderRadius: 29,
    borderWidth: 1,
    borderColor: Colors.line1,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
