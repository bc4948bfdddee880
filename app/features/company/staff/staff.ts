import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { Manager, Owner } from '#/core/helpers/roles';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { changeMembership } from '../changeMembership';
import { getMembership, getTeamMemberSelf, useMembership } from '../membership';
import { _identityName } from '../roleLabels';
import { deleteTeamStaff, getTeamList, type StaffMember, transferTeam, updateTeamStaff } from '../teamCalls';

export const STAFF_KEY = 'company staff';

/** Takes the user's own role from the list: it may have changed since his membership was read. */
const updateOwnRole = (staff: StaffMember[]) => {
  const account = store.getState().app.nimboAuth?.account;
  const ownMember = staff.find(({ phone }) => phone === account);
  const membership = getMembership();
  const { teamMember } = membership;
  if (!ownMember || !teamMember?.teamId || ownMember.teamRole === teamMember.teamRole) return;
  store.dispatch(
    appActions.getTeamMembers({ ...membership, teamMember: { ...teamMember, teamRole: ownMember.teamRole } }),
  );
};

/** Returns the members of the user's company. Throws if they can't be read. */
export const readStaff = async (): Promise<StaffMember[]> => {
  const { data = [] } = await ensureSuccess(getTeamList()).catch((error) => {
    // The user may have been removed from the company.
    if (error instanceof Refused) void getTeamMemberSelf();
    throw error;
  });
  updateOwnRole(data);
  return data;
};

export const useStaff = () => {
  const { teamMember } = useMembership();
  return useRead([STAFF_KEY, store.getState().app.nimboAuth?.account ?? '', teamMember?.teamId ?? ''], readStaff);
};

/** Returns an empty text if the person has given no name yet. */
export const givenName = (fullName = ''): string => (fullName.startsWith('unknown') ? '' : fullName);

/** Returns how to show a member: by his name, or else by what he signs in with. */
export const personOf = ({ fullName, phone, teamRole }: StaffMember) => {
  const name = givenName(fullName);
  const role = _identityName(teamRole);
  return name ? { name, note: `${role} ${phone}`.trim() } : { name: phone, note: role };
};

/** Returns what the viewer may change about a member. */
export const rightsOver = (viewer: { teamRole?: string; userId?: unknown }, member: StaffMember) => {
  const isOwner = member.teamRole === Owner;
  const isSelf = `${viewer.userId}` === `${member.userId}`;
  return {
    mayNote: !isOwner,
    mayPermit: !isOwner && !isSelf && [Owner, Manager].includes(viewer.teamRole ?? ''),
    mayRemove: !isOwner && viewer.teamRole === Owner,
  };
};

type Changes = Partial<Pick<StaffMember, 'teamRole' | 'remark'>>;

/** Reads a member of the company again. Returns undefined if he is no longer in it. */
const findMember = async (userId: StaffMember['userId']) => {
  const staff = await readStaff();
  // The user is a member himself, so an empty list is an incomplete answer.
  if (!staff.length) throw new Error(I18n.t('staffCompany.getTeamStaffFail'));
  return staff.find((member) => `${member.userId}` === `${userId}`);
};

/** Changes a member's role or note, and keeps the other as it is now. */
export const changeMember = async (userId: StaffMember['userId'], changes: Changes): Promise<void> => {
  const before = await findMember(userId);
  if (!before) throw new Error(I18n.t('staffCompany.hasLeft'));
  const { teamRole, remark = '' } = before;
  const newValues = { teamRole, remark, ...changes };
  const isDone = async () => {
    const currentMember = await findMember(userId);
    return currentMember?.teamRole === newValues.teamRole && (currentMember.remark ?? '') === newValues.remark;
  };
  await makeChange(() => ensureSuccess(updateTeamStaff({ userId, ...newValues })), isDone);
};

/**
 * Saves a note. Throws if the cloud has another one than the user saw last, so that he reads that first. `seen` is kept
 * as long as the editor is open.
 */
export const saveNote = async (userId: StaffMember['userId'], remark: string, seen: { seenNote: string }) => {
  const { remark: note = '' } = (await findMember(userId)) ?? {};
  const isUnseen = !!note && note !== seen.seenNote && note !== remark;
  seen.seenNote = note;
  if (isUnseen) throw new Error(I18n.t('staffCompany.noteChanged', { note }));
  await changeMember(userId, { remark });
};

export const removeMember = (userId: StaffMember['userId']): Promise<void> =>
  makeChange(
    () => ensureSuccess(deleteTeamStaff(userId)),
    async () => !(await findMember(userId)),
  );

/** Makes another member the company's owner. Returns the cloud's message, if there is one. */
export const handOver = (userId: StaffMember['userId']): Promise<string> =>
  changeMembership(
    () => transferTeam(userId),
    async () => (await findMember(userId))?.teamRole === Owner,
  );
