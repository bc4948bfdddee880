/*
 * Draws the network's devices as a topology on a card, with the count of those online and a notice
 * when access points are offline. The layers of the network's record feed both the drawing and the
 * counts. A tap on a block and the link of the card both end in openDevices, which picks the page
 * to open. The flag fromNimbo is passed along, so that the next page knows whether it works
 * through the cloud or on site.
 */
import { StyleSheet, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { space } from '#/components/theme';
import { NetTopologyPlus } from '#/components/topology/NetTopologyPlus';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { createNetTopologyPlusData } from '#/model/topology/drawing';
import { layerOf } from '#/model/topology/layers';
import type { TopoDrawItem } from '#/model/topology/TopoLayer';

type Props = { network: NetworkRecord; fromNimbo: boolean };

/** Opens the list of devices: all of them, or those of one block of the drawing. */
export const openDevices = ({ network, fromNimbo }: Props, block?: TopoDrawItem) => {
  // Either sign is enough: a block of another layer whose productClass starts with PYK goes to the
  // bridge page too. Without a block the general list opens.
  if (block && (block.levelType === 'pykLayer' || block.productClass.startsWith('PYK'))) {
    navigate('BridgeNetworkDetail', { network, fromNimbo });
  } else {
    // A tap on a block of the apLayer sends 'apLayer' as workRole, together with the productClass
    // of that block. Without a block nothing narrows the list.
    const { productClass = '', levelType: workRole = '' } = block ?? {};
    const info = { title: I18n.t('common.deviceList'), type: 'device', productClass, workRole };
    navigate('NetDevInfo', { info, network, fromNimbo, localOnly: !fromNimbo, PanRes: false });
  }
};

/** The network's devices as they hang together, and the way to what is wrong with them. */
export function NetTopologyInfo({ network, fromNimbo }: Props) {
  const t = I18n.t;
  const { layers = [] } = network;
  const rows = createNetTopologyPlusData(layers);
  // Both sums run over all layers: with 5 of 5 online in one and 2 of 3 in another, the card says
  // 7 of 8. The drawing counts as connected from the first device online.
  const online = layers.reduce((sum, { onlineCount }) => sum + onlineCount, 0);
  const all = layers.reduce((sum, { totalCount }) => sum + totalCount, 0);
  // Only the access points count here. Another device that is offline lowers the number on the
  // card but brings no notice.
  const { offlineCount: lost } = layerOf(layers, 'apLayer');

  // A record without layers ends here as well, as it gives no rows. Adding a device is offered
  // through the cloud only; on site the spread of false adds no props.
  if (!rows.length) {
    return (
      <Empty
        icon="wangluo"
        title={t('NetInfoDetail.noDevice')}
        text={t('NetInfoDetail.noDeviceText')}
        {...(fromNimbo && {
          action: t('NetInfoDetail.addDevice'),
          onAction: () => navigate('ScanDeviceQrCode', { network }),
        })}
      />
    );
  }
  return (
    <>
      {lost ? (
        <Notice
          text={t('devDetail.pointsOffline', { count: lost })}
          action={t('devDetail.why')}
          onAction={() =>
            navigate('NetOffDevInfo', {
              network,
              ...(fromNimbo ? { flag: 'FromNimbo', localOnly: false } : { localOnly: true }),
            })
          }
        />
      ) : null}
      <Card
        title={t('NetInfoDetail.topology')}
        more={t('NetInfoDetail.devicesOnline', { online, all })}
        onMore={() => openDevices({ network, fromNimbo })}
      >
        <View style={styles.drawing}>
          <NetTopologyPlus
            topoData={rows}
            topoConnectivity={online > 0}
            fromNimbo={fromNimbo}
            getDeviceListCb={(block) => openDevices({ network, fromNimbo }, block)}
          />
        </View>
      </Card>
    </>
  );
}

/**
 * The negative margin lets the drawing reach beyond the padding around it on both sides, and what
 * is wider still is cut off.
 */
const styles = StyleSheet.create({
  drawing: { marginHorizontal: -space.l, alignItems: 'center', overflow: 'hidden' },
});
