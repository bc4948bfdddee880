import { isMixWIMKumaAPLayer, isMixWIMVanlo } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Sorts the devices at a network's exit by kind. `step`: the text that says how to get to one gateway. */
export const sortGateways = (deviceList: DeviceRecord[], network?: Pick<NetworkRecord, 'mixSceneData'> | null) => {
  const kumaList = deviceList.filter(({ productType }) => productType === 'GATEWAY');
  const homeRouters = deviceList.filter(({ productType }) => productType === 'WIM' || productType === 'PEQ');
  const setACList = deviceList.filter((device) => !kumaList.includes(device) && !homeRouters.includes(device));
  const isGatewayAllKuma = kumaList.length === deviceList.length;
  return {
    setACList,
    kumaList,
    isWIMExist: homeRouters.length > 0 || isMixWIMVanlo(network) || isMixWIMKumaAPLayer(network),
    ifCanSetAC: setACList.length > 0,
    isGatewayAllKuma,
    isGatewayAllVanlo: setACList.length === deviceList.length,
    step: isGatewayAllKuma ? ('removeVU' as const) : ('wanTip' as const),
  };
};
