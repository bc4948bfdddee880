import { getTimeStamp } from '#/core/helpers/time';
import { type DeviceNetwork, networkIdOf } from './deviceNetwork';

export type Stamps = { configId: number; configTime: number; currentTime: number };

/** Marks a document with the time of its change, as every document that is written to a device must be. */
export const stamp = <T extends object>(document: T, time = getTimeStamp()): T & Stamps =>
  Object.assign(document, { configId: time, configTime: time, currentTime: time });

/** The same with the network that the document belongs to. */
export const stampFor = <T extends { networkId?: string; groupId?: string }>(network: DeviceNetwork, document: T) =>
  Object.assign(stamp(document), {
    networkId: networkIdOf(network) || document.networkId,
    groupId: network.lgid || document.groupId || '0',
  });
