import { accepted } from '#/core/accepted';
import { makeChange } from '#/core/surely';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { getTeamMemberSelf, type Membership, readMembership } from './membership';

/** Does something that changes the user's own place in a company, and reads that anew. Gives the cloud's words, if it has any. */
export const changeMembership = async (
  change: () => Promise<CloudResult>,
  isDone: (now: Membership) => boolean | Promise<boolean>,
): Promise<string> => {
  let words = '';
  const ask = async () => {
    words = (await accepted(change())).msg;
  };
  await makeChange(ask, async () => isDone(await readMembership()));
  await getTeamMemberSelf();
  return words;
};
