import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** By network id: whether the devices were last read through the cloud. */
const ways = new Map<string, boolean>();

export const noteWay = ({ lnid }: NetworkRecord, remote: boolean): void => void ways.set(lnid, remote);

/** Whether the network's devices were last read this way: through the cloud, or on site. */
export const wasAsked = ({ lnid }: NetworkRecord, remote: boolean): boolean => ways.get(lnid) === remote;
