import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** In milliseconds. Who is still away after that is away for another reason. */
const LONGEST = 4 * 60000;

type Home = Pick<NetworkRecord, 'lnid'>;

const begun = new Map<string, number>();

/** The user has just told the home's routers to restart. */
export const noteRestart = ({ lnid }: Home) => begun.set(lnid, Date.now());

export const isRestarting = ({ lnid }: Home): boolean => Date.now() - (begun.get(lnid) ?? 0) < LONGEST;
