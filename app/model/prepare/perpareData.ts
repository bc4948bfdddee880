import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { isPrivateAddress } from '#/core/privateAddress';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { loginKestro } from '#/services/device/login';
import { perpareCommonData } from './perpareCommonData';

/** Brings a network's record up to date through the cloud. */
export const perpareData = (network: NetworkRecord) => perpareCommonData(network, true, true);

/** A gateway that isn't the main device has a session of its own. */
const signInAtGateway = async ({ gwLayerDevices, mainDeviceSn, kestroPassword }: NetworkRecord) => {
  const gateway = gwLayerDevices?.[0];
  if (!gateway || !kestroPassword || gateway.serialNumber === mainDeviceSn || gateway.onlineStatus !== 'ON') return;
  const { localIp = '', productClass, softwareVersion } = gateway;
  if (isKumaKov(productClass, softwareVersion) || !isPrivateAddress(localIp)) return;
  const { kestroSid } = await loginKestro(localIp, DEVICE_ADMIN_USER, kestroPassword, 1, { stop: false });
  if (kestroSid) gateway.kestroSid = kestroSid;
};

/** The same from its main device. With `full` it counts as a visit, once it has succeeded. */
export const prepareLocalData = async (network: NetworkRecord, full = true) => {
  // A tunnel's address from an earlier visit through the cloud.
  await keepOnRecord(network, { mainDeviceUrl: undefined }, full);
  const prepared = await perpareCommonData(network, false, full);
  if (full && prepared.success) await keepOnRecord(network, { itemClickNum: (network.itemClickNum ?? 0) + 1 }, true);
  await signInAtGateway(network);
  return prepared;
};
