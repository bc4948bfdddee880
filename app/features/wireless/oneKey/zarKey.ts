import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The key for reading the state of a network's optimisation. */
export const zarKey = ({ lnid }: NetworkRecord, fromNimbo: boolean) => ['zar', lnid, `${fromNimbo}`];
