import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { whenVisible } from '#/components/kit/whenVisible';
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
import { taskOf } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { homeTopologyKey } from '../homes/useHomeState';
import { type DeviceNote, HomeTopologyDiagram } from './HomeTopologyDiagram';
import { type HomeTopoNode, type HomeTree, readHomeTree, recordedTreeOf } from './homeTree';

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

type Links = Awaited<ReturnType<typeof getWirelessBridgeQuality>>['deviceList'];

/**
 * Returns what the map says about each device, by serial number: its name, whether it restarts or installs firmware, its
 * link to the device above and the number of its clients. The record has a device's new name before the cloud's tree
 * does.
 */
const notesOf = ({ lnid, deviceList = [] }: NetworkRecord, links: Links = [], clients: StaInfo[] = []) => {
  const notes = new Map<string | undefined, DeviceNote>();
  const addNote = (sn: string | undefined, note: DeviceNote) => notes.set(sn, { ...notes.get(sn), ...note });
  for (const device of deviceList) {
    // The tree may know before the record that it is offline.
    const task = taskOf({ ...device, networkId: lnid, onlineStatus: 'OFF' });
    addNote(device.serialNumber, { name: device.aliasName, task });
  }
  for (const { serialNumber, bridgeQuality, bridgeData, firstOnLineTime } of links) {
    addNote(serialNumber, { bridgeQuality, bridgeData, createTime: Number(firstOnLineTime) });
  }
  for (const { sn } of clients) addNote(sn, { staNum: (notes.get(sn)?.staNum ?? 0) + 1 });
  return notes;
};

/** Draws the tree of devices, with their links and numbers of clients. A tap opens a device's page. */
function Tree({ tree, isAllOffline, width, ...props }: Props & HomeTree & { width: number }) {
  const { network, fromNimbo, userList } = props;
  const { deviceList = [], lnid } = network;
  const links = useRead(homeTopologyKey({ lnid }, 'links', `${isAllOffline}`), async () =>
    isAllOffline ? [] : (await getWirelessBridgeQuality(network, deviceList, true)).deviceList,
  );

  const notes = notesOf(network, links.data, userList);
  const openDevice = ({ deviceSn }: HomeTopoNode) => {
    const item = deviceList.find(({ serialNumber }) => serialNumber === deviceSn);
    if (!item) return;
    trackEvent(eventRecords.evClickTopoDevice, { productClass: item.productClass }, { network });
    navigate('WimDetailInfo', { network, fromNimbo, item, localOnly: !fromNimbo, index: deviceSn });
  };
  return <HomeTopologyDiagram topoData={tree} notes={notes} gotoDeivceCallBack={openDevice} width={width} />;
}

/** Shows how the home's devices are connected. Until the cloud answers, shows what the home's record says. */
function ReadTree(props: Props) {
  const { network } = props;
  const [width, setWidth] = useState(0);
  const { data } = useRead(homeTopologyKey(network, 'tree'), () => readHomeTree(network));
  const shownTree = data ?? (network.deviceList?.length ? recordedTreeOf(network) : undefined);
  return (
    <View style={[styles.box, styles.tree]}>
      <View onLayout={whenVisible((layout) => setWidth(layout.width))}>
        {shownTree && width ? (
          <Tree {...props} {...shownTree} width={width} />
        ) : (
          <View style={[styles.loading, network.totalCount === 1 && styles.loadingRouter]}>
            <ActivityIndicatorText text={I18n.t('NetInfoDetail.initData')} />
          </View>
        )}
      </View>
    </View>
  );
}

/** A map of the home's devices, from the Internet down. Each network needs its own `key`. */
export const HomeTopologyCard = (props: Props) => {
  const { layers, totalCount } = props.network;
  return layers || totalCount ? <ReadTree {...props} /> : <NoDevices />;
};

const styles = StyleSheet.create({
  box: { borderRadius: 15, overflow: 'hidden', backgroundColor: Colors.bg3 },
  // As high as the map of two routers, or of one.
  loading: { height: 188, justifyContent: 'center' },
  loadingRouter: { height: 108 },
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
