import { I18n } from '#/core/text/I18n';
import { flowFormOf, saveGateway } from '#/features/netSettings';
import { readDeviceConfigs } from '#/model/settings/deviceConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Returns each of the gateway's lines with its limits, or with the default ones if it has none yet. */
export const readFlowControl = async (network: NetworkRecord) => {
  const { flowctrl, network: ports } = await readDeviceConfigs(network, true, ['flowctrl', 'network']);
  if (!flowctrl.tcSwitch) throw new Error(I18n.t('createNet.getFlowInfoFailed'));
  return { isOn: flowctrl.tcSwitch === 'on', bands: flowFormOf(flowctrl, ports.wan?.length).bands };
};

/** Switches flow control off. Its limits stay for the next time. */
export const endFlowControl = (network: NetworkRecord): Promise<void> =>
  saveGateway(
    { network, fromNimbo: true },
    {
      flowctrl: (current) => {
        current.tcSwitch = 'off';
        current.p2pSwtich = 'off';
      },
    },
  );
