import type { NetworkRecord } from './NetworkRecord';

type Owned = Pick<NetworkRecord, 'lnid' | 'nimboUserId'>;

/** Identifies the network of one owner: another user may have one with the same id. */
export const markOf = ({ lnid, nimboUserId }: Owned): string => (nimboUserId ? `${lnid}\t${nimboUserId}` : lnid);

const lnidOfMark = (mark: string): string => mark.split('\t', 1)[0] ?? '';

/** Whether one of the marks is the network's. A network without an owner also matches a later owner's mark. */
export const isMarked = (marks: Set<string>, network: Owned): boolean =>
  marks.has(markOf(network)) || (!network.nimboUserId && [...marks].some((mark) => lnidOfMark(mark) === network.lnid));
