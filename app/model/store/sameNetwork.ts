import type { NetworkRecord } from './NetworkRecord';

/** Whether both are the same user's network. Networks made while nobody was signed in belong to everybody. */
export const isSameNetwork = (a: NetworkRecord, b: NetworkRecord): boolean =>
  a.lnid === b.lnid && (!a.nimboUserId || !b.nimboUserId || a.nimboUserId === b.nimboUserId);

/** Adds the fields that only the older record of the same network has. */
export const addMissingFields = (newer: NetworkRecord, { isPutAway, ...older }: NetworkRecord): void => {
  Object.assign(newer, { ...older, ...newer });
};
