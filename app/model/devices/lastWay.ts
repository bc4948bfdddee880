import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** By networks' ids, whether their devices were last asked for through the cloud. */
const ways = new Map<string, boolean>();

export const noteWay = ({ lnid }: NetworkRecord, remote: boolean): void => void ways.set(lnid, remote);

/** Whether that was the way on which the network's devices were last asked for. */
export const wasAsked = ({ lnid }: NetworkRecord, remote: boolean): boolean => ways.get(lnid) === remote;
