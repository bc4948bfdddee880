/*
 * Tests how a company and its staff are created, changed and left when answers get lost or
 * colleagues make changes in between. The calls go through a line with faults to the simulator,
 * whose documents some tests also edit directly, to play a change made on another phone. What a
 * call reads or may do depends on who signed in last. The tables at the end test plain functions
 * that need neither.
 */
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { getBindMsgList } from '#/services/cloud/customerBind';
import { useSimulator } from '#/testing/simulator';
import type { Company } from '../../../simulator/companies';
import { changeMembership, endMembership } from './changeMembership';
import { changesOf, maySubmit } from './create/DomesticForm';
import { changeCompany, createCompany } from './create/saveCompany';
import { getMembership, readMembership } from './membership';
import { getCityName, regionTable } from './regions/regionTable';
import { getCityList } from './regions/spare';
import { bindCompanyBossReq, cancelCompanyRequest, getBindBossState } from './requests';
import { masterAcctBindSubAcct } from './spare';
import { changeMember, handOver, readStaff, removeMember, rightsOver, saveNote } from './staff/staff';
import {
  addMember,
  deleteSelf,
  deleteTeamStaff,
  getCompanyByCountry,
  getTeamList,
  getTeamListByTeamIdPage,
  type StaffMember,
} from './teamCalls';

const sim = useSimulator();
const line = useFaultyLine(sim, '/');

// A fault outlives the step that set it, so each test starts with a mended line.
beforeEach(() => {
  line.mend();
  jest.spyOn(console, 'log').mockImplementation();
});

/**
 * Reads the staff afresh at each call, so it shows what the cloud has saved. It sees the company
 * of the signed-in user, and throws if the name isn't there, so a test stops at the cause.
 */
const person = async (name: string) => {
  const foundMember = (await readStaff()).find(({ fullName }) => fullName === name);
  if (!foundMember) throw new Error(`no ${name}`);
  return foundMember;
};

test('a company is created once, even if answers are lost', async () => {
  await signIn('owner@example.com');
  const form = { teamName: 'Berg & Co', cityCode: 'Germany', companyPhone: '' };
  // A function, because the number is needed both before and after the company is created.
  const count = () => (sim.world.documents.companies as Company[]).length;
  const before = count();
  line.fault = ({ route }) => (route.includes('/team/add') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => createCompany(form))).rejects.toThrow('could not be created');
  // The company is created but the answer is lost, so success has to be found by reading. The
  // third call, with the same form, finds that company and adds none: the count rises by one over
  // all three.
  line.fault = ({ route }) => (route.includes('/team/add') ? 'lost' : undefined);
  expect(await withShortTimeouts(() => createCompany(form))).toMatchObject(form);
  expect(await withShortTimeouts(() => createCompany(form))).toMatchObject(form);
  expect(count()).toBe(before + 1);
  expect(getMembership()).toMatchObject({ team: form, teamMember: { teamRole: 'Owner' } });
  // The user already has a company, so another name is refused, and the error tells him which one
  // he has.
  const another = { ...form, teamName: 'Another' };
  await expect(withShortTimeouts(() => createCompany(another))).rejects.toThrow('Berg & Co');
});

test('a company that was created without an answer gets the name that the user then wants', async () => {
  await signIn('parents@example.com');
  const form = { teamName: 'Hil & Co', cityCode: 'Germany', companyPhone: '' };
  // Both attempts get the same object, which lets the second one know of the first. Without it, a
  // different name is refused, as in the test above.
  const earlierSave = {};
  let isSent = false;
  // Lets requests through up to the creation, loses the answer to that, and cuts whatever follows.
  // The company then exists, but the app can't find out, so the first attempt fails.
  line.fault = ({ route }) => {
    if (isSent) return 'cut';
    isSent = route.includes('/team/add');
    return isSent ? 'lost' : undefined;
  };
  await expect(withShortTimeouts(() => createCompany(form, earlierSave))).rejects.toThrow();
  line.mend();
  await withShortTimeouts(() => createCompany({ ...form, teamName: 'Hill & Co' }, earlierSave));
  expect(getMembership()).toMatchObject({ team: { teamName: 'Hill & Co' }, teamMember: { teamRole: 'Owner' } });
});

test('a save keeps what a colleague has changed meanwhile', async () => {
  await signIn();
  const company = (sim.world.documents.companies as Company[]).find(({ teamName }) => teamName.startsWith('Bright'));
  if (!company) throw new Error('no company');
  await readMembership();
  // Changes the company behind the app's back, after the membership was read. A save built from
  // that earlier reading would undo it.
  company.countries = ['Indonesia'];
  await withShortTimeouts(() => changeCompany({ teamName: 'Brightline' }));
  expect(company).toMatchObject({ teamName: 'Brightline', countries: ['Indonesia'], companyPhone: '555-010-2000' });
  // Only the name was passed in, yet the request carries the city and the phone too. They have to
  // come from a new reading, hence "Indonesia".
  const { data } = line.requests.find(({ route }) => route.includes('/team/update')) ?? {};
  expect(data).toMatchObject({ cityCode: 'Indonesia', companyPhone: '555-010-2000' });

  const { userId } = await person('Tom Berg');
  // Compares the ids as text, since `userId` is a string.
  const tom = company.members.find(({ accountId }) => `${accountId}` === userId);
  // Tom is promoted unnoticed by the app. The note saved next must not send his former role along.
  Object.assign(tom ?? {}, { teamRole: 'Manager' });
  line.fault = ({ route }) => (route.includes('/staff/update') ? 'lost' : undefined);
  await changeMember(userId, { remark: 'Schools' });
  expect(await person('Tom Berg')).toMatchObject({ teamRole: 'Manager', remark: 'Schools' });
  line.fault = ({ route }) => (route.includes('/staff/update') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => changeMember(userId, { teamRole: 'Employee' }))).rejects.toThrow(
    'could not be saved',
  );

  line.mend();
  // This account is Priya's own: a manager can put a note on himself and keeps his role.
  await signIn('manager@example.com');
  await changeMember((await person('Priya Nair')).userId, { remark: 'Hospitals' });
  expect(await person('Priya Nair')).toMatchObject({ teamRole: 'Manager', remark: 'Hospitals' });
});

test('the user reads a colleague’s note before he replaces it', async () => {
  await signIn();
  const { userId } = await person('Tom Berg');
  // What the user has seen of the note so far: nothing. The same object goes to both saves, so the
  // refused one can record the note that it reports, and the next may replace it.
  const seen = { seenNote: '' };
  await changeMember(userId, { remark: 'Speaks Thai' });
  await expect(saveNote(userId, 'Schools', seen)).rejects.toThrow('Speaks Thai');
  await saveNote(userId, 'Schools, speaks Thai', seen);
  expect(await person('Tom Berg')).toMatchObject({ remark: 'Schools, speaks Thai' });
});

test('an incomplete answer doesn’t mean that a colleague has left', async () => {
  await signIn();
  const { userId } = await person('Tom Berg');
  // The removal is refused, and the list of members comes without data. If that counted as an
  // empty list, Tom would seem to be gone and the removal to have worked; the refusal must be
  // reported instead.
  line.fault = ({ route }) => {
    if (route.includes('/staff/delete')) return { code: 5, msg: 'busy' };
    return route.includes('/members') ? { code: 0 } : undefined;
  };
  await expect(removeMember(userId)).rejects.toThrow('busy');
});

// The type widens the different answers of the three functions to `object`, so they fit one table.
test.each<[string, () => Promise<object>]>([
  ['company', readMembership],
  ['people', readStaff],
  ['messages', () => getBindMsgList()],
])('an incomplete answer doesn’t mean that there are no %s', async (_, read) => {
  await signIn();
  const whole = await read();
  line.mend();
  // Halves the answer while `count` is 0 and lets later ones pass, so the function has to notice
  // the gap and ask again to return the whole.
  line.fault = ({ count }) => (count ? undefined : 'half');
  expect(await read()).toEqual(whole);
});

test('a user can only leave the company that he sees', async () => {
  await signIn('employee@example.com');
  const { teamMember } = await readMembership();
  const [ownCompany, nextCompany] = sim.world.documents.companies as [Company, Company];
  const tom = ownCompany.members.filter(({ fullName }) => fullName === 'Tom Berg');
  const otherMembers = ownCompany.members.filter((otherMember) => !tom.includes(otherMember));
  // The user has accepted another company's invitation on another phone.
  [ownCompany.members, nextCompany.members] = [otherMembers, [...nextCompany.members, ...tom]];
  // `endMembership` compares the company on screen with the current one and throws before it calls
  // `deleteSelf`. Without that, Tom would leave the company he has just joined.
  await expect(endMembership(`${teamMember?.teamId}`, deleteSelf)).rejects.toThrow('changed');
  expect(nextCompany.members).toContain(tom[0]);
  // Moves Tom back to where he was.
  [ownCompany.members, nextCompany.members] = [
    [...otherMembers, ...tom],
    nextCompany.members.filter((otherMember) => !tom.includes(otherMember)),
  ];
});

test('users are invited, become owners, leave, and ask to join', async () => {
  await signIn();
  expect(await addMember({ bindPhone: 'colleague@example.com' })).toMatchObject({
    success: true,
    msg: 'Invitation sent',
  });
  // Taken while the owner is signed in, and used below for both the transfer and the attempt to
  // remove her.
  const priya = await person('Priya Nair');
  await signIn('colleague@example.com');
  expect((await getBindMsgList()).data?.[0]).toMatchObject({ msgType: 'BindMemberRequest', bindStatus: 'Init' });

  await signIn();
  line.fault = ({ route }) => (route.includes('/transfer') ? 'lost' : undefined);
  await handOver(priya.userId);
  // Handing over makes the former owner a manager. That holds although the answer was lost, so the
  // membership was read again.
  expect(getMembership().teamMember?.teamRole).toBe('Manager');
  // Priya is the owner now, and a manager can't remove her. `deleteTeamStaff` reports this in its
  // result and doesn't throw.
  expect(await deleteTeamStaff(priya.userId)).toMatchObject({ success: false, msg: expect.stringContaining('role') });
  // The second function decides whether the change is done: a membership without a team id means
  // that the user has left.
  await changeMembership(deleteSelf, ({ teamMember }) => !teamMember?.teamId);
  expect(getMembership().teamMember?.teamId).toBeUndefined();

  // The user asks to come back, and withdraws the request.
  expect(await bindCompanyBossReq('manager@example.com')).toMatchObject({ success: true });
  const { data } = await getBindBossState();
  expect(data).toMatchObject({ bindStatus: 'Init', bindFullName: 'Priya Nair', bindPhone: 'manager@example.com' });
  await cancelCompanyRequest(data?.id ?? '');
  // No request comes as an empty object, not as undefined. That is why `readRecord` in `relations`
  // counts the keys.
  expect((await getBindBossState()).data).toEqual({});
});

test('the lists of distributors and their people come page by page', async () => {
  await signIn();
  // Pages count from 0. One far past the end, such as 9, gives an empty list and no error.
  const page = (pageIndex: number) => getCompanyByCountry({ searchText: 'N', pageIndex, pageSize: 1 });
  expect([await page(0), await page(9)]).toMatchObject([{ data: [{ providerLevel: 'One' }] }, { data: [] }]);
  const [distributor] = (await getCompanyByCountry({ searchText: 'meridian' })).data ?? [];
  const search = (searchText: string) => getTeamListByTeamIdPage(distributor?.id ?? '', { searchText });
  expect(await search('rina')).toMatchObject({ count: 1, data: [{ fullName: 'Rina Hartono' }] });
  // Finding nobody is a success with a count of 0, so it can be told from a failed search.
  expect(await search('nobody')).toMatchObject({ code: 0, count: 0, data: [] });
});

test('a sub-account is bound to the signed-in user', async () => {
  await signIn();
  const colleague = { bindPhone: '19900000002', name: 'Jing', email: 'colleague@example.com' };
  expect(await masterAcctBindSubAcct(colleague)).toEqual({ status: 0, err: '' });
});

test('nothing is requested after the user has signed out', async () => {
  store.dispatch(appActions.clearAccount());
  // Signed out, these calls resolve to an unsuccessful result and don't throw, so `Promise.all`
  // gets all three.
  const results = await Promise.all([getTeamList(), addMember({ bindPhone: 'a@example.com' }), getBindBossState()]);
  expect(results.map(({ success }) => success)).toEqual([false, false, false]);
  expect(await getCityList()).toBeUndefined();
  // Unsuccessful results could also come from failed requests. The empty list proves that none was
  // sent.
  expect(line.requests).toEqual([]);
});

// The code may be text or a number. The code of a province gives its name as the city and leaves
// the province empty; an unknown or empty code leaves both empty.
test.each([
  ['350100', '福建省', '福州市'],
  [500100, '重庆市', '重庆市'],
  ['350000', '', '福建省'],
  ['1', '', ''],
  ['', '', ''],
])('the city %s', (code, provinceName, cityName) => {
  expect(getCityName(code, regionTable)).toEqual({ provinceName, cityName });
});

const old = { teamName: 'A', cityCode: '1' };
const none = { teamName: '', cityCode: '' };
// A new company needs both a name and a city. For an existing one, an empty city means that none
// was chosen, so "B" without a city may be saved, but an emptied name or an unchanged form may
// not.
test.each([
  ['a new company with both', none, old, true],
  ['a new one without a city', none, { teamName: 'A', cityCode: '' }, false],
  ['nothing changed', old, old, false],
  ['another name, no city chosen', old, { teamName: 'B', cityCode: '' }, true],
  ['an emptied name', old, { teamName: '', cityCode: '' }, false],
  ['another city', old, { teamName: 'A', cityCode: '2' }, true],
])('%s', (_, before, current, may) => expect(maySubmit(before, current)).toBe(may));

// The name is still "A", so only the city is sent, and a name that a colleague has changed
// meanwhile isn't overwritten.
test('a change of the city doesn’t send the name', () =>
  expect(changesOf(old, { teamName: 'A', cityCode: '2' })).toEqual({ cityCode: '2' }));

/**
 * The viewer below has the id 1, so the default "2" makes somebody else and "1" the viewer
 * himself.
 */
const member = (teamRole: string, userId = '2'): StaffMember => ({ userId, teamRole, fullName: '', phone: '' });
test.each([
  ['Owner', member('Owner', '1'), ''],
  ['Owner', member('Manager'), 'mayNote mayPermit mayRemove'],
  ['Manager', member('Manager'), 'mayNote mayPermit'],
  ['Manager', member('Manager', '1'), 'mayNote'],
  ['Manager', member('Owner'), ''],
  ['Employee', member('Employee'), 'mayNote'],
])('what a viewer with the role %s may do', (teamRole, otherMember, rights) => {
  // The viewer's id is a number and the member's a string, so the comparison has to bridge the
  // two. The rights are joined in the order of the object's keys, which the expected texts follow.
  const given = Object.entries(rightsOver({ teamRole, userId: 1 }, otherMember)).filter(([, may]) => may);
  expect(given.map(([name]) => name).join(' ')).toBe(rights);
});
