import { StyleSheet, View } from 'react-native';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { space } from '#/components/theme';
import { NetTopologyPlus } from '#/components/topology/NetTopologyPlus';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { findHiddenSwitch, offerUpgrade } from '#/features/upgrade';
import { mayWrite } from '#/model/share/isShared';
import { createNetTopologyPlusData } from '#/model/topology/drawing';
import { HIDDEN_SWITCH, layerOf, withHiddenSwitch } from '#/model/topology/layers';
import type { TopoDrawItem } from '#/model/topology/TopoLayer';
import { addDevice } from '../networkPage/addDevice';
import { useNetworkState } from '../networkPage/networkState';
import type { DetailWidgetProps } from './DetailWidgetProps';
import { TopologyLinks } from './TopologyLinks';
import { useUplink } from './useUplink';

/** Opens the list of devices: all of them, or those of one block of the drawing. */
export const openDevices = ({ network, fromNimbo }: DetailWidgetProps, block?: TopoDrawItem) => {
  if (block?.productClass === HIDDEN_SWITCH) {
    const act = I18n.t('devDetail.upgrade');
    askToConfirm(I18n.t('NetInfoDetail.hiddenSwitch'), () => void offerUpgrade(network, fromNimbo), { act });
  } else if (block && (block.levelType === 'pykLayer' || block.productClass.startsWith('PYK'))) {
    navigate('BridgeNetworkDetail', { network, fromNimbo });
  } else {
    const { productClass = '', levelType: workRole = '' } = block ?? {};
    const info = { title: I18n.t('common.deviceList'), type: 'device', productClass, workRole };
    navigate('NetDevInfo', { info, network, fromNimbo, localOnly: !fromNimbo, PanRes: false });
  }
};

/**
 * Draws the network's topology, pale if it was read earlier. Also draws a switch that the main device doesn't list,
 * because its firmware is too old. A press lists the devices. If there are none, offers to add one.
 */
export function NetTopologyInfo({ network, fromNimbo }: DetailWidgetProps) {
  const t = I18n.t;
  const { lnid, nimboGroupId, layers = [] } = network;
  const { counts, storedCounts } = useNetworkState(network, fromNimbo);
  const { isCut } = useUplink({ network, fromNimbo });
  // A hidden switch is only looked for if no other is listed, and through the cloud only if the network is there.
  const mayHideSwitch = !!counts && (!fromNimbo || !!nimboGroupId) && !layerOf(layers, 'switchLayer').totalCount;
  const { data: hiddenSwitch } = useRead(['hiddenSwitch', lnid, `${fromNimbo}`, `${mayHideSwitch}`], async () => ({
    isThere: mayHideSwitch && (await findHiddenSwitch(network, fromNimbo)),
  }));
  const drawnLayers = createNetTopologyPlusData(
    mayHideSwitch && hiddenSwitch?.isThere ? withHiddenSwitch(layers) : layers,
  );

  if (!drawnLayers.length) {
    const mayAddDevices = fromNimbo && mayWrite(network) !== false;
    return (
      <Empty
        icon="wangluo"
        title={t('NetInfoDetail.noDevice')}
        text={t('NetInfoDetail.noDeviceText')}
        {...(mayAddDevices && {
          action: t('NetInfoDetail.addDevice'),
          onAction: () => void addDevice(network),
        })}
      />
    );
  }
  return (
    <Card
      title={t('NetInfoDetail.topology')}
      more={t('NetInfoDetail.devicesOnline', { all: storedCounts?.totalCount ?? '–' })}
      onMore={() => openDevices({ network, fromNimbo })}
    >
      <View style={styles.drawing}>
        <View style={!counts && styles.earlier}>
          <NetTopologyPlus
            topoData={drawnLayers}
            topoConnectivity={!isCut && (!counts || counts.onlineCount > 0)}
            fromNimbo={fromNimbo}
            getDeviceListCb={(block) => openDevices({ network, fromNimbo }, block)}
          />
        </View>
        {fromNimbo ? <TopologyLinks network={network} /> : null}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  drawing: { marginHorizontal: -space.l, alignItems: 'center', overflow: 'hidden' },
  earlier: { opacity: 0.4 },
});
