import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** By network id: whether the devices were last read through the cloud. */
const lastReadWays = new Map<string, boolean>();

export const noteReadWay = ({ lnid }: NetworkRecord, remote: boolean): void => void lastReadWays.set(lnid, remote);

/** Whether the network's devices were last read this way: through the cloud, or on site. */
export const isLastReadWay = ({ lnid }: NetworkRecord, remote: boolean): boolean => lastReadWays.get(lnid) === remote;
