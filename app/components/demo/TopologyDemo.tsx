/*
 * Draws made-up networks as a topology and names the device that was pressed. Short tables of
 * models with their counts become layers with totals, which `createNetTopologyPlusData` turns into
 * the data for the drawing. The chosen site decides which table is used; the second drawing gets
 * no data, just the flag for a missing connection.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { createNetTopologyPlusData } from '#/model/topology/drawing';
import type { LayerMember, LayerName, TopoLayer } from '#/model/topology/TopoLayer';
import { Segments } from '../screen/Segments';
import { space, type } from '../theme';
import { NetTopologyPlus } from '../topology/NetTopologyPlus';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/**
 * `online` must not exceed `total`, because the offline count is the difference of the two.
 */
type Model = [model: string, online: number, total: number];

/**
 * Returns one layer of a sample network, such as its switches, with how many devices of each model are online and
 * offline.
 */
const makeLayer = (index: number, name: LayerName, models: Model[]): TopoLayer => {
  // The table gives just two counts and the third is derived: 17 online of 18 leaves 1 offline.
  const members = models.map(
    ([productClass, onlineCount, totalCount]): LayerMember => ({
      deviceType: productClass,
      productClass,
      productType: '',
      onlineCount,
      offlineCount: totalCount - onlineCount,
      totalCount,
    }),
  );
  // Sums one count over the layer's models, so the totals can't disagree with the members. The
  // hotel's access points give 17 + 6 = 23 online of 18 + 6 = 24. An empty layer gives 0, thanks
  // to the start value of `reduce`.
  const countOf = (field: 'onlineCount' | 'offlineCount' | 'totalCount') =>
    members.reduce((sum, member) => sum + member[field], 0);
  return {
    index,
    name,
    members,
    onlineCount: countOf('onlineCount'),
    offlineCount: countOf('offlineCount'),
    totalCount: countOf('totalCount'),
  };
};

/**
 * Each sample lists the same six layers in the same order, with `index` equal to the position. A
 * layer without devices stays in the list with no members.
 */
const hotel = (): TopoLayer[] => [
  makeLayer(0, 'gwLayer', [['VU60W', 1, 1]]),
  makeLayer(1, 'acLayer', [['DUX30', 1, 1]]),
  makeLayer(2, 'switchLayer', [
    ['FEP224-P', 3, 3],
    ['FEP108-P', 1, 1],
  ]),
  makeLayer(3, 'apLayer', [
    ['KIV40', 17, 18],
    ['HUX30', 6, 6],
  ]),
  makeLayer(4, 'pykLayer', [['PYK50', 0, 2]]),
  makeLayer(5, 'unknownLayer', []),
];

/**
 * Four of the six layers are empty here, and one switch model has no device online.
 */
const office = (): TopoLayer[] => [
  makeLayer(0, 'gwLayer', [['VU31', 1, 1]]),
  makeLayer(1, 'acLayer', []),
  makeLayer(2, 'switchLayer', [
    ['LQ8', 1, 1],
    ['FEP108', 1, 1],
    ['TAZ208', 0, 1],
  ]),
  makeLayer(3, 'apLayer', []),
  makeLayer(4, 'pykLayer', []),
  makeLayer(5, 'unknownLayer', []),
];

/**
 * The counts of the ten access point models are calculated. The total falls by 9 per model, and
 * the remainder of the index by 3 is offline: index 5 has 190 - 45 = 145 devices, 143 of them
 * online. At indexes 0, 3, 6 and 9 none is offline.
 */
const campus = (): TopoLayer[] => [
  makeLayer(0, 'gwLayer', [['KOV400-P', 2, 2]]),
  makeLayer(1, 'acLayer', []),
  makeLayer(2, 'switchLayer', [['FEP248-P', 40, 41]]),
  makeLayer(
    3,
    'apLayer',
    ['KIV20', 'KIV24', 'KIV40', 'KIV60', 'HUX30', 'HUX50', 'HUX70', 'AP-K2', 'AP-K4', 'AP-K6'].map(
      (model, index): Model => [model, 190 - 9 * index - (index % 3), 190 - 9 * index],
    ),
  ),
  makeLayer(4, 'pykLayer', [['PYK300', 12, 12]]),
  makeLayer(5, 'unknownLayer', [['NVR-16', 3, 4]]),
];

/**
 * Holds the functions, not their results, so a network is built when it is drawn. `SiteName`
 * follows from these keys; a new site still needs its own entry in the options of `Segments`.
 */
const sites = { hotel, office, campus };
type SiteName = keyof typeof sites;

/**
 * Shows samples of the topology, which draws a network's devices by layer and model: one of three networks, as the user
 * chooses, and one without an Internet connection.
 */
export default function TopologyDemo() {
  const [site, setSite] = useState<SiteName>('hotel');
  const [pressedDevice, setPressedDevice] = useState('');
  return (
    <DemoScreen title={words('Topology', '拓扑')}>
      <Sample title={words('By layer and model', '按层级与型号')}>
        <Segments<SiteName>
          options={[
            { value: 'hotel', label: words('Hotel', '酒店') },
            { value: 'office', label: words('Office', '办公室') },
            { value: 'campus', label: words('Campus', '校区') },
          ]}
          value={site}
          onChange={setSite}
        />
        <View style={styles.drawing}>
          <NetTopologyPlus
            topoData={createNetTopologyPlusData(sites[site]())}
            // The office shows the badge for a network that the phone reaches on site.
            fromNimbo={site !== 'office'}
            getDeviceListCb={({ imgName, levelType }) => setPressedDevice(`${imgName} · ${levelType}`)}
          />
        </View>
        <Text style={type.note}>{pressedDevice || words('Press a device.', '点击设备。')}</Text>
      </Sample>
      <Sample title={words('Without a connection', '未连接互联网')}>
        <View style={styles.drawing}>
          <NetTopologyPlus topoConnectivity={false} />
        </View>
      </Sample>
    </DemoScreen>
  );
}

/**
 * The negative margin lets the drawing reach `space.l` further out on both sides, and what goes
 * beyond that is cut off.
 */
const styles = StyleSheet.create({ drawing: { marginHorizontal: -space.l, alignItems: 'center', overflow: 'hidden' } });
