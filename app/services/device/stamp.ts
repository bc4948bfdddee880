import { getTimeStamp } from '#/core/helpers/time';
import { type DeviceNetwork, networkIdOf } from './deviceNetwork';

export type Stamps = { configId: number; configTime: number; currentTime: number };

/** Adds the time of the change to a document. Every document that is written to a device needs it. */
export const stamp = <T extends object>(document: T, time = getTimeStamp()): T & Stamps =>
  Object.assign(document, { configId: time, configTime: time, currentTime: time } satisfies Stamps);

/** Adds the time of the change, and the network that the document belongs to. */
export const stampFor = <T extends { networkId?: string; groupId?: string }>(network: DeviceNetwork, document: T) =>
  Object.assign(stamp(document), {
    networkId: networkIdOf(network) || document.networkId,
    groupId: network.lgid || document.groupId || '0',
  } satisfies { networkId?: string; groupId: string });
