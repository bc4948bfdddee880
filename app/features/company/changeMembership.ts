import type { CloudResult } from '#/services/cloud/cloudCall';
import { type Membership, readMembership } from './membership';

/**
 * Does something that changes the user's own place in a company, and reads that anew. When no answer came it tells whether
 * the thing was done all the same. Gives the cloud's words, if it has any.
 */
export const changeMembership = async (
  change: () => Promise<CloudResult>,
  isDone: (now: Membership) => boolean,
): Promise<string> => {
  const { success, msg } = await change();
  const now = await readMembership().catch((error) => console.log('company not read after a change', error));
  if (success) return msg;
  if (now && isDone(now)) return '';
  throw new Error(msg);
};
