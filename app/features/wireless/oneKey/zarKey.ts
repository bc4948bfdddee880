import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Under which the state of a network's optimisation is read. */
export const zarKey = ({ lnid }: NetworkRecord, fromNimbo: boolean) => ['zar', lnid, `${fromNimbo}`];
