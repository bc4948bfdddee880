import { MultiGatewayHandle } from '#/components/network/MultiGatewayHandle';
import { Notice } from '#/components/screen/Notice';
import { Constant } from '#/core/constants/Constant';
import { getMixSceneTip, isMixSceneRoute, isMixWIMKumaAPLayer, isMixWIMVanlo } from '#/model/catalog/deviceKinds';
import type { DetailWidgetProps } from '../widgets/DetailWidgetProps';

/** Warns of devices that don't work together, and helps to leave one gateway at the exit. */
export function SeveralFamilies({ network, fromNimbo }: DetailWidgetProps) {
  if (!Constant.isIntlVersion()) return null;
  if (!fromNimbo) {
    const text = getMixSceneTip(network, false);
    return text ? <Notice text={text} /> : null;
  }
  const isMixed = isMixSceneRoute(network.layers) || isMixWIMVanlo(network) || isMixWIMKumaAPLayer(network);
  return isMixed ? <MultiGatewayHandle deviceList={network.gwLayerDevices} network={network} rightIcon /> : null;
}
