import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import type { CloudResult } from '#/services/cloud/cloudCall';
import type { Id } from './market';
import { getTeamMemberSelf, type Membership, readMembership } from './membership';
import { updateTeamMemberSelf } from './teamCalls';

/** Does something that changes the user's own place in a company, and reads that anew. Gives the cloud's words, if it has any. */
export const changeMembership = async (
  change: () => Promise<CloudResult>,
  isDone: (now: Membership) => boolean | Promise<boolean>,
): Promise<string> => {
  let words = '';
  const ask = async () => {
    words = (await ensureSuccess(change())).msg;
  };
  await makeChange(ask, async () => isDone(await readMembership()));
  await getTeamMemberSelf();
  return words;
};

/** The user's own name among the staff. */
export const renameSelf = (fullName: string): Promise<string> =>
  changeMembership(
    () => updateTeamMemberSelf(fullName),
    ({ teamMember }) => teamMember?.fullName === fullName,
  );

/** Ends the user's place in the company that he sees: on another phone he may have moved on to the next one. */
export const endMembership = async (seen: Id, leave: () => Promise<CloudResult>): Promise<string> => {
  const { teamMember } = await readMembership();
  if (teamMember?.teamId && `${teamMember.teamId}` !== `${seen}`)
    throw new Error(I18n.t('staffCompany.requestChanged'));
  return changeMembership(leave, (now) => !now.teamMember?.teamId);
};
