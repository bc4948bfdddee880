import { withTimeout } from '#/core/helpers/time';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getDevicesList } from './getDevicesList';

/** On site there may be no Internet. */
const CLOUD_TIMEOUT_MS = 5000;

/** Returns whether the cloud lists a device in the network, or undefined if it doesn't answer. */
export const isListedInCloud = async (network: NetworkRecord, sn = ''): Promise<boolean | undefined> => {
  if (!sn) return undefined;
  const answer = await withTimeout(getDevicesList(network, true), CLOUD_TIMEOUT_MS).catch(() => undefined);
  return answer?.success ? answer.deviceList.some(({ serialNumber }) => serialNumber === sn) : undefined;
};
