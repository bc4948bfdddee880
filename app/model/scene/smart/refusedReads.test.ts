/*
 * Makes the simulated cloud refuse chosen reads and checks what the code that changes VLANs,
 * limits and routes does then. A refusal has to surface as an error or lead to a cautious write,
 * unless the scene answer says that the gateway takes no plan; only then does it mean that there
 * is nothing to read. Each test sets a fault on the shared line, runs the steps and looks at the
 * simulator's own documents or at the result.
 */
import { type Fault, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import type { NetworkAddresses } from '../needs/limitRules';
import { readWanVlans, wanQuestionFor } from '../readWanVlans';
import { runAllSteps } from './asking';
import { getSmartSceneWirelessList } from './getSmartSceneWirelessList';
import { moveLimitsSteps } from './limitSteps';
import { readLimits } from './limits';
import { blockGuestsSteps } from './reach';
import { moveRoutes } from './routeMoves';

// If the cloud refuses to read a setting, that doesn't mean that there is none.

const sim = useSimulator();
const line = useFaultyLine(sim);
const OFFICE = 'maplestreet001';

let network: NetworkRecord;
beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
  network = networkOf(sim, OFFICE);
  await perpareCommonData(network, true, false);
});
beforeEach(() => line.mend());

/**
 * Gives the simulator's live object, so tests can set up a network by assigning to it and later
 * see what was written.
 */
const documents = () => sim.world.networks.find(({ lnid }) => lnid === OFFICE)?.documents ?? {};

const noPlan: Fault = { code: 0, supportSmartScene: false, businessList: null } as Fault;

/** Refuses to read matching routes. `hasPlan`: the network's gateway takes a plan. */
const refuse = (what: RegExp, hasPlan = true) => {
  // Only GET requests are refused, so writes still reach the simulator. The scene route is
  // answered first, because that answer decides how a refusal is understood.
  line.fault = ({ method, route }) => {
    if (!hasPlan && /network\/\d+\/scene/.test(route)) return noPlan;
    return method === 'GET' && what.test(route) ? { code: 9, msg: 'busy' } : undefined;
  };
};

const closed = () => documents().vlanAcl?.rejectLanVlanIds;

test('guests are blocked from other networks all the same, if the gateway can do that', async () => {
  documents().vlanAcl = { rejectLanVlanIds: [30] };
  const move = () => withShortTimeouts(() => runAllSteps(blockGuestsSteps(network, ['30'], ['31'])));
  refuse(/acl\/config/, false);
  await move();
  // Without a plan blockGuestsSteps returns no steps, so the block of VLAN 30 stays as it was.
  expect(closed()).toEqual([30]);
  refuse(/acl\/config/);
  await move();
  // With a plan the steps are written without knowing the former state: VLAN 31 is blocked and the
  // block of VLAN 30 is lifted, which turns [30] into [31].
  expect(closed()).toEqual([31]);
});

const in20: NetworkAddresses = { ipStart: '192.168.20.10', ipEnd: '192.168.20.200', netMask: '255.255.255.0' };
const in50: NetworkAddresses = { ipStart: '192.168.50.10', ipEnd: '192.168.50.200', netMask: '255.255.255.0' };

// The calls are wrapped in functions because this table is built before beforeAll has set the
// network.
test.each<[string, RegExp, () => Promise<unknown>]>([
  ['the limits of a Wi-Fi that is shown', /flowctrl/, () => getSmartSceneWirelessList(network)],
  ['the limits that others will share', /flowctrl/, () => readLimits(network)],
  ['the limits of addresses that move', /flowctrl/, () => moveLimitsSteps(network, in20, in50)],
  ['the routes of addresses that move', /routemap/, () => moveRoutes(network, [[in20, in50]])],
])('%s: a refusal counts as "none" only if the gateway takes no plan', async (_, what, read) => {
  refuse(what);
  await expect(withShortTimeouts(read)).rejects.toThrow('busy');
  refuse(what, false);
  // Has no expect: a rejection here would fail the test by itself.
  await withShortTimeouts(read);
});

test('speed limits move with their addresses, though an answer has only the Internet lines', async () => {
  const rule = { isEnable: true, ipStart: in20.ipStart, ipEnd: in20.ipEnd, mode: 'share', comment: 'Tablets' };
  documents().flowPolicies = [rule];
  let answers = 0;
  line.fault = ({ method, route }) =>
    method === 'GET' && /flowctrl/.test(route) && !answers++
      ? { code: 0, globalList: [{ isEnable: true }] }
      : undefined;
  await withShortTimeouts(() => runAllSteps(moveLimitsSteps(network, in20, in50)));
  expect(documents().flowPolicies).toMatchObject([{ ipStart: in50.ipStart }]);
});

test('a busy cloud is asked again after a pause', async () => {
  // The fault ends by itself after a second. The usual timeouts are kept, since the repeated
  // attempts have to outlast it.
  const end = Date.now() + 1000;
  line.fault = ({ route }) => (/flowctrl/.test(route) && Date.now() < end ? { code: 9, msg: 'busy' } : undefined);
  expect(await readLimits(network)).toMatchObject({ rules: expect.any(Array) });
});

test('the user is asked before a VLAN is used that an Internet line may have, if the cloud does not tell', async () => {
  const read = () => withShortTimeouts(() => readWanVlans(network));
  expect(wanQuestionFor(await read(), '35', '30')).toBeUndefined();
  refuse(/conf\/device\/.*\/wan/);
  const unread = await read();
  expect(wanQuestionFor(unread, '35', '30')).toContain('VLAN 35');
  // Even with the lines unread there is no question if the VLAN stays the same, 30 and 30, or if
  // it is VLAN 1.
  expect([wanQuestionFor(unread, '30', '30'), wanQuestionFor(unread, '1', '30')]).toEqual([undefined, undefined]);
});
