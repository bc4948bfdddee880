import { isKumaKov } from '#/model/catalog/deviceKinds';
import { egressOf, mayHaveSeveral, readGatewayLines, readTagSkill, setGatewayLines } from './gatewayLines';
import { configKovNetwork, getKovInterfaceList } from './kovLines';
import type { EgressNetwork, WanRequest, WanResult, WanState } from './WanConfig';

type MainDevice = { serialNumber?: string };

/** Whether the device at the exit is configured by command lines. */
const hasRouter = ({ routeDevice }: EgressNetwork) =>
  isKumaKov(routeDevice?.productClass, routeDevice?.softwareVersion);

/** The internet lines of the network, and the choices for how many there may be. Never fails. */
export const createWanRouteList = async (
  networkData: EgressNetwork,
  kestroSid: string,
  mainDevice: MainDevice,
): Promise<WanState> => {
  if (!networkData.isNeedConfigNetwork) return {};
  if (hasRouter(networkData)) return getKovInterfaceList(networkData);
  return readGatewayLines(networkData, egressOf(networkData, kestroSid, mainDevice));
};

/** Whether an internet line may carry a VLAN tag. */
export const getWanTagSkill = async (networkData: EgressNetwork, kestroSid: string, mainDevice: MainDevice) =>
  !hasRouter(networkData) && readTagSkill(egressOf(networkData, kestroSid, mainDevice));

/** Sets the internet lines of a network that is being created. */
export const configNetworkConfig = async (
  kestroAddress: string,
  networkData: EgressNetwork & { masterList?: MainDevice[] },
  networkId: string,
  timeStamp: number,
  kestroSid: string,
  request: WanRequest,
): Promise<WanResult> => {
  const { routeDevice, masterList } = networkData;
  if (routeDevice && hasRouter(networkData)) return configKovNetwork(routeDevice, request);
  const session = egressOf({ routeDevice, mainDeviceUrl: kestroAddress }, kestroSid, masterList?.[0] ?? {});
  return setGatewayLines(session, networkId, timeStamp, request, mayHaveSeveral(networkData));
};
