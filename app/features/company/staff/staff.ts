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

/** The list knows the user's own role, too: it may have changed since his membership was read. */
const updateOwnRole = (staff: StaffMember[]) => {
  const account = store.getState().app.nimboAuth?.account;
  const own = staff.find(({ phone }) => phone === account);
  const membership = getMembership();
  const { teamMember } = membership;
  if (!own || !teamMember?.teamId || own.teamRole === teamMember.teamRole) return;
  store.dispatch(appActions.getTeamMembers({ ...membership, teamMember: { ...teamMember, teamRole: own.teamRole } }));
};

/** The people of the user's company. Fails when the cloud doesn't tell. */
export const readStaff = async (): Promise<StaffMember[]> => {
  const { data = [] } = await ensureSuccess(getTeamList()).catch((error) => {
    // He may have been taken out of the company since.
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

/** Empty for somebody who has given no name yet. */
export const givenName = (fullName = ''): string => (fullName.startsWith('unknown') ? '' : fullName);

/** How somebody is shown. Who has given no name yet is known by what he signs in with. */
export const personOf = ({ fullName, phone, teamRole }: StaffMember) => {
  const name = givenName(fullName);
  const role = _identityName(teamRole);
  return name ? { name, note: `${role} ${phone}`.trim() } : { name: phone, note: role };
};

/** What the one who looks may do about somebody. */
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

const find = async (userId: StaffMember['userId']) => {
  const staff = await readStaff();
  // Who asks is one of them: without anybody it is half an answer, and doesn't tell who has left.
  if (!staff.length) throw new Error(I18n.t('staffCompany.getTeamStaffFail'));
  return staff.find((member) => `${member.userId}` === `${userId}`);
};

/** Changes one thing about somebody and leaves the others as they are by now. */
export const changeMember = async (userId: StaffMember['userId'], changes: Changes): Promise<void> => {
  const before = await find(userId);
  if (!before) throw new Error(I18n.t('staffCompany.hasLeft'));
  const { teamRole, remark = '' } = before;
  const wanted = { teamRole, remark, ...changes };
  const isDone = async () => {
    const now = await find(userId);
    return now?.teamRole === wanted.teamRole && (now.remark ?? '') === wanted.remark;
  };
  await makeChange(() => ensureSuccess(updateTeamStaff({ userId, ...wanted })), isDone);
};

/** What stood there for the user, and what he has sent since. It lasts as long as the editor. */
export type Seen = { note: string; sent?: string[] };

/** Notes something about somebody. What another has written since is read first. */
export const noteAbout = async (userId: StaffMember['userId'], remark: string, seen: Seen) => {
  const { remark: note = '' } = (await find(userId)) ?? {};
  const { sent = [] } = seen;
  const isNew = !!note && ![seen.note, remark, ...sent].includes(note);
  seen.note = note;
  if (isNew) throw new Error(I18n.t('staffCompany.noteChanged', { note }));
  seen.sent = [...sent, remark];
  await changeMember(userId, { remark });
};

export const removeMember = (userId: StaffMember['userId']): Promise<void> =>
  makeChange(
    () => ensureSuccess(deleteTeamStaff(userId)),
    async () => !(await find(userId)),
  );

/** Makes somebody else the company's owner. Gives the cloud's words, if it has any. */
export const handOver = (userId: StaffMember['userId']): Promise<string> =>
  changeMembership(
    () => transferTeam(userId),
    async () => (await find(userId))?.teamRole === Owner,
  );
