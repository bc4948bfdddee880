import { isPrivateAddress } from '#/core/privateAddress';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { openUnasked } from '#/model/onSite/knownPasswords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { perpareCommonData } from './perpareCommonData';

/** Brings a network's record up to date through the cloud. */
export const perpareData = (network: NetworkRecord, onState?: () => void) =>
  perpareCommonData(network, true, true, onState);

/** Logs in to a gateway that isn't the main device. */
const signInAtGateway = async (network: NetworkRecord) => {
  const gateway = network.gwLayerDevices?.[0];
  if (!gateway || gateway.serialNumber === network.mainDeviceSn || !isOnlineNow(gateway)) return;
  const { localIp = '', productClass, softwareVersion } = gateway;
  if (isKumaKov(productClass, softwareVersion) || !isPrivateAddress(localIp)) return;
  const sid = await openUnasked(network, localIp, deviceAt(localIp).open).catch(() => undefined);
  if (sid) gateway.kestroSid = sid;
};

/**
 * Brings a network's record up to date from its main device. With `full` that counts as a visit, once it has succeeded.
 */
export const prepareLocalData = async (network: NetworkRecord, full = true, onState?: () => void) => {
  // The address may be a tunnel's, from an earlier visit through the cloud.
  await keepOnRecord(network, { mainDeviceUrl: undefined }, full);
  const prepared = await perpareCommonData(network, false, full, onState);
  if (full && prepared.success) await keepOnRecord(network, { itemClickNum: (network.itemClickNum ?? 0) + 1 }, true);
  await signInAtGateway(network);
  return prepared;
};
