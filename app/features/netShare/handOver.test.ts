/*
 * Checks what the user is told when a hand-over or a change of rights gets no clear answer. The
 * tests share one simulated cloud and one line to it, whose `fault` decides for each request
 * whether it is lost, cut or answered differently. Each test works on a network of its own or sets
 * its own fault, and a repeated attempt passes the same progress object, as an open form would.
 */
import { I18n } from '#/core/text/I18n';
import { type Fault, type SentRequest, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { getPrivilegeManage } from '#/services/cloud/networkSharing';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { handOver } from './handOver';
import { changeRight } from './managers';

const sim = useSimulator();
const line = useFaultyLine(sim);

const OWNER = 'owner@example.com';
const tenantOf = (account: string) => sim.world.accounts.find(({ email }) => email === account)?.defaultTenantId;

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

/** Loses the answer to the hand-over, and gives the requests after it the fault `after`. */
const losing = (after?: Fault) => {
  // Each call of `losing` has its own flag. With `losing('cut')`, requests pass until the first
  // `transfer`, which is lost, and those after it are cut. With no argument, the later ones pass
  // again.
  let isLost = false;
  return ({ route }: SentRequest) => {
    if (isLost) return after;
    isLost = route.includes('transfer');
    return isLost ? 'lost' : undefined;
  };
};

test('a hand-over without an answer counts as done once the cloud says so, but only for the same account', async () => {
  const office = networkOf(sim, 'maplestreet001');
  // Shared by the sends below, so that a later one knows what an earlier one began.
  const begun = {};
  const send = (account: string) => withShortTimeouts(() => handOver(office, account, begun));
  await expect(send('nobody@example.com')).rejects.toThrow('The account does not exist');
  line.fault = losing('cut');
  // The hand-over arrived, but the check after it was cut, so the outcome stays open.
  await expect(send(OWNER)).rejects.toThrow(I18n.t('common.notSeenYet'));
  expect(networkOf(sim, office.lnid).tenantId).toBe(tenantOf(OWNER));
  line.mend();
  // Copied before the retry, so that fields which the retry sets on `begun` don't appear here.
  const late = { ...begun };
  // The address comes only with the reply, which was lost. The send still succeeds, because the
  // check finds the network handed over.
  expect((await send(OWNER)).qrCodeUrl).toBeUndefined();
  // It went to another account than the one that is named now.
  const refusal = I18n.t('projectV2.onlyShareSelfNet');
  const sendOn = () => withShortTimeouts(() => handOver(office, 'colleague@example.com', late));
  line.fault = losing();
  await expect(sendOn()).rejects.toThrow();
  await expect(sendOn()).rejects.toThrow(refusal);
});

test('a project that another user has taken over meanwhile is not reported as handed over', async () => {
  const clinic = networkOf(sim, 'riverside00001');
  const share = { accountId: 1001, privilege: 'WRITE' as const, shareCode: '', since: 0 };
  const inCloud = sim.world.networks.find(({ lnid }) => lnid === clinic.lnid) ?? {};
  Object.assign(inCloud, { tenantId: tenantOf('colleague@example.com'), shares: [share] });
  const begun = {};
  const send = () => withShortTimeouts(() => handOver(clinic, OWNER, begun));
  // Cuts both the list of shares and the hand-over itself, so the first attempt can't learn who
  // had the network before.
  line.fault = ({ route }) => (/share.list|transfer/.test(route) ? 'cut' : undefined);
  await expect(send()).rejects.toThrow();
  line.mend();
  // The user follows the network now, but that must not pass for a success of his own hand-over.
  await expect(send()).rejects.toThrow(I18n.t('projectV2.onlyShareSelfNet'));
});

test('half an answer is not taken for a project that is shared with nobody', async () => {
  const hotel = networkOf(sim, 'harborview0001');
  const share = { accountId: 1003, privilege: 'READ' as const, shareCode: '', since: 0 };
  sim.world.networks.find(({ lnid }) => lnid === hotel.lnid)?.shares.push(share);
  line.mend();
  // Only a request with the count 0 gets half an answer. The reader must still be listed in the
  // end.
  line.fault = ({ count }) => (count ? undefined : 'half');
  expect((await getPrivilegeManage(hotel.nimboGroupId as number)).managers).toMatchObject([{ privilege: 'READ' }]);
});

test('a login that may not enter the tenant says so, and nothing is handed over', async () => {
  const villa = networkOf(sim, 'cedarlane00001');
  const refusal = { code: 5001, msg: 'You no longer belong to this company' };
  line.mend();
  line.fault = ({ route }) => (route.includes('/account/switch/') ? refusal : undefined);
  // A login counts as unchanged for a moment. This makes the next request check it.
  await withTenant({ tenantId: 1 }, async () => {}).catch(() => {});
  await expect(handOver(villa, OWNER, {})).rejects.toThrow(refusal.msg);
  // The refusal has to come before the hand-over is sent, not merely be reported after it.
  expect(line.requests.some(({ route }) => route.includes('transfer'))).toBe(false);
});

test('if the cloud doesn’t report rights, a lost answer leaves open whether one was changed', async () => {
  const partner = { userId: 1004, userName: 'colleague@example.com' };
  line.fault = ({ method, route }) => {
    if (!route.includes('/group/privilege')) return undefined;
    // The change itself is lost, and reading back gives the partner without a `privilege`, so the
    // check can't decide.
    return method === 'POST' ? 'lost' : { code: 0, managers: [partner] };
  };
  const change = withShortTimeouts(() => changeRight(networkOf(sim, 'harborview0001'), partner, 'READ'));
  await expect(change).rejects.toThrow(I18n.t('common.notSeenYet'));
  line.mend();
});
