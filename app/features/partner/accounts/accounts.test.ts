import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { applyToMaster, checkMaster, readStanding, withdrawApplication } from './application';
import {
  getApplyStateBySub,
  getCouponList,
  getPartnerUserRole,
  getSubAccountList,
  getSubAccountListByNimbo4,
  masterBindSub,
} from './partnerCalls';
import { addSubAccount, readSubAccounts, refuseApplication } from './subAccounts';

const line = useFaultyLine(useSimulator(), '/');
const MASTER = 'colleague@example.com';

beforeEach(() => {
  line.mend();
  jest.spyOn(console, 'log').mockImplementation();
});

const asked = (end: string) => line.requests.filter(({ route }) => route.endsWith(end)).length;
const ask = { master: MASTER, workPostCode: 'Business', reason: 'Training' };

test('an application and its withdrawal succeed if only their answers are lost', async () => {
  await signIn();
  expect(await readStanding()).toMatchObject({ state: 'none', posts: [{ workPostCode: 'Business' }, {}, {}] });
  await expect(checkMaster('employee@example.com')).rejects.toThrow('Nobody manages');
  line.fault = ({ route }) => (route.endsWith('/process/add') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => applyToMaster(ask))).rejects.toThrow('could not');
  line.fault = ({ route }) => (/\/process\/(add|cancel)$/.test(route) ? 'lost' : undefined);
  await applyToMaster(ask);
  const application = { masterUserId: MASTER, subUserName: 'Alex Moreno', subSuggestion: 'Training' };
  expect(await readStanding()).toMatchObject({ state: 'waiting', application });
  await withdrawApplication();
  expect(await readStanding()).toMatchObject({ state: 'none' });
});

test('a sub-account is bound once, though the second service learns of it late', async () => {
  await signIn(MASTER);
  const [priya] = (await readSubAccounts()).openApplications;
  if (!priya) throw new Error('nobody has applied');
  const request = { ...priya, workPostCode: 'Business' };
  line.fault = ({ route }) =>
    route.endsWith('/sub/state') ? { code: 0, status_code: 9, status_msg: 'busy' } : undefined;
  await expect(addSubAccount(request)).rejects.toThrow('busy');
  expect(await readSubAccounts()).toMatchObject({
    openApplications: [priya],
    boundAccounts: [{ subUserId: priya.subUserId }],
  });
  line.fault = ({ route }) => (route.endsWith('/sub/state') ? 'lost' : undefined);
  await addSubAccount(request);
  expect(asked('/subaccounts/bind')).toBe(1);
  expect(await readSubAccounts()).toMatchObject({
    openApplications: [],
    boundAccounts: [{ subUserName: 'Priya Nair' }],
  });

  await signIn('manager@example.com');
  await expect(withdrawApplication()).rejects.toThrow('no longer open');
  expect(asked('/process/cancel')).toBe(0);
  expect(await readStanding()).toEqual({ state: 'bound', master: MASTER });
});

test('an account that is refused, applies again and is then added is in one list at a time', async () => {
  const account = 'employee@example.com';
  const him = [{ subUserId: account }];
  await signIn(MASTER);
  expect(await readSubAccounts()).toMatchObject({ openApplications: [], refusedApplications: him });
  await signIn(account);
  await applyToMaster(ask);
  await signIn(MASTER);
  const { openApplications, refusedApplications } = await readSubAccounts();
  expect([openApplications, refusedApplications]).toMatchObject([him, []]);
  await addSubAccount({ subUserId: 'Employee@example.com', workPostCode: 'Technical' });
  const current = await readSubAccounts();
  expect(current).toMatchObject({ openApplications: [], refusedApplications: [] });
  expect(current.boundAccounts).toContainEqual(expect.objectContaining(him[0]));
});

test('an application can’t be refused once its sub-account is bound', async () => {
  await signIn('cse@example.com');
  await applyToMaster(ask);
  await signIn(MASTER);
  const [foundAccount] = (await readSubAccounts()).openApplications;
  if (!foundAccount) throw new Error('nobody has applied');
  const request = { ...foundAccount, workPostCode: 'Business' };
  line.fault = ({ route }) => (route.endsWith('/sub/state') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => addSubAccount(request))).rejects.toThrow();
  line.mend();
  await expect(refuseApplication(request, 'No')).rejects.toThrow('no longer open');
  await addSubAccount(request);
  await expect(refuseApplication(request, 'No')).rejects.toThrow('no longer open');
  expect(asked('/sub/state')).toBe(1);
});

test('a refused application can no longer be approved', async () => {
  await signIn();
  await applyToMaster(ask);
  await signIn(MASTER);
  const [foundAccount] = (await readSubAccounts()).openApplications;
  const request = { subUserId: 'installer@example.com', workPostCode: 'Business', id: foundAccount?.id };
  line.fault = ({ route }) => (route.endsWith('/sub/state') ? 'lost' : undefined);
  await refuseApplication(request, 'Not now');
  await expect(addSubAccount(request)).rejects.toThrow('no longer open');
  expect(asked('/subaccounts/bind')).toBe(0);
  await signIn();
  expect(await readStanding()).toMatchObject({ state: 'refused', application: { masterSuggestion: 'Not now' } });
});

test('an old approval is withdrawn only if the user no longer has a master account', async () => {
  await signIn('nameless@example.com');
  const agreed = { code: 0, status_code: 0, data: { count: 1, list: [{ id: 1, processStatus: 'agree' }] } };
  line.fault = ({ route }) => (route.endsWith('/sub/process') ? agreed : undefined);
  await readStanding();
  expect(asked('/process/cancel')).toBe(1);
  line.fault = ({ route }) => {
    if (route.endsWith('/api/role')) return { code: 0, data: { role: 'partnerrole', masterAccount: MASTER } };
    return route.endsWith('/sub/process') ? agreed : undefined;
  };
  await readStanding();
  expect(asked('/process/cancel')).toBe(1);
});

test('an approval that arrives while the applicant’s page is read is kept', async () => {
  await signIn('nameless@example.com');
  await applyToMaster(ask);
  const approve = async () => {
    line.fault = () => undefined;
    await signIn(MASTER);
    const foundAccount = (await readSubAccounts()).openApplications.find(({ subUserId }) =>
      subUserId.startsWith('nameless'),
    );
    await addSubAccount({ subUserId: '', ...foundAccount, workPostCode: 'Business' });
    await signIn('nameless@example.com');
  };
  line.fault = ({ route }) => (route.endsWith('/api/role') ? approve : undefined);
  await readStanding();
  expect(await readStanding()).toEqual({ state: 'bound', master: MASTER });
  expect((await getApplyStateBySub()).data?.list?.[0]).toMatchObject({ processStatus: 'agree' });
});

test('a refusal keeps the service’s text; a missing answer gets one of the application', async () => {
  await signIn();
  expect(await masterBindSub({ subUserId: 'nobody@example.com', workPostCode: '' }, 'add')).toMatchObject({
    success: false,
    msg: expect.stringContaining('manager account'),
  });
  line.fault = () => ({ code: 0, status_code: 5, status_msg: 'no', data: { list: [{}] } });
  expect(await getSubAccountListByNimbo4()).toEqual({ success: false, code: 5, msg: 'no', data: [] });
  line.fault = () => 'silent';
  const failed = await withShortTimeouts(() => getSubAccountList());
  expect(failed).toMatchObject({ success: false, code: -1, data: [], count: 0, msg: expect.stringContaining('sub-') });
});

test('after an incomplete answer, the role and the coupons are read again', async () => {
  await signIn(MASTER);
  for (const read of [getPartnerUserRole, getCouponList]) {
    const whole = await read();
    line.mend();
    line.fault = ({ count }) => (count ? undefined : 'half');
    expect(await read()).toEqual(whole);
  }
});

test('who manages a partner can become a sub-account of another manager, but not of himself', async () => {
  const account = 'rina@example.com';
  await signIn(account);
  await expect(checkMaster('Rina@example.com')).rejects.toThrow('your own');
  await expect(addSubAccount({ subUserId: 'Rina@example.com', workPostCode: '' })).rejects.toThrow('your own');
  expect(asked('/subaccounts/bind')).toBe(0);
  await expect(applyToMaster({ ...ask, master: account })).rejects.toThrow('could not');
  await checkMaster(MASTER);
  await applyToMaster(ask);
  await signIn(MASTER);
  const application = (await readSubAccounts()).openApplications.find(({ subUserId }) => subUserId === account);
  await addSubAccount({ subUserId: '', ...application, workPostCode: 'Business' });
  await signIn(account);
  expect(await readStanding()).toEqual({ state: 'bound', master: MASTER });
  expect((await getPartnerUserRole()).data).toMatchObject({
    role: 'subaccountrole',
    partnerType: 'JP',
    documentId: '',
  });
});

test('nothing is requested after the user has signed out', async () => {
  store.dispatch(appActions.clearAccount());
  const results = await Promise.all([getPartnerUserRole(), getApplyStateBySub(), getSubAccountList()]);
  expect(results.map(({ success }) => success)).toEqual([false, false, false]);
  expect(line.requests).toEqual([]);
});
