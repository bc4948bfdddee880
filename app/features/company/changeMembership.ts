import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import type { CloudResult } from '#/services/cloud/cloudCall';
import type { Id } from './market';
import { getTeamMemberSelf, type Membership, readMembership } from './membership';
import { updateTeamMemberSelf } from './teamCalls';

/** Changes the user's own membership, and reads it again. Returns the cloud's message, if there is one. */
export const changeMembership = async (
  change: () => Promise<CloudResult>,
  isDone: (current: Membership) => boolean | Promise<boolean>,
): Promise<string> => {
  let message = '';
  const sendChange = async () => {
    message = (await ensureSuccess(change())).msg;
  };
  await makeChange(sendChange, async () => isDone(await readMembership()));
  await getTeamMemberSelf();
  return message;
};

/** Changes the user's own name in his company. */
export const renameSelf = (fullName: string): Promise<string> =>
  changeMembership(
    () => updateTeamMemberSelf(fullName),
    ({ teamMember }) => teamMember?.fullName === fullName,
  );

/**
 * Ends the user's membership. Throws if his company isn't the one that he sees: he may have changed it on another
 * phone.
 */
export const endMembership = async (shownTeamId: Id, leave: () => Promise<CloudResult>): Promise<string> => {
  const { teamMember } = await readMembership();
  if (teamMember?.teamId && `${teamMember.teamId}` !== `${shownTeamId}`)
    throw new Error(I18n.t('staffCompany.requestChanged'));
  return changeMembership(leave, (current) => !current.teamMember?.teamId);
};
