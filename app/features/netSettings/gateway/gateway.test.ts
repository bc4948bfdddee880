/*
 * Runs the code that reads, edits and saves a gateway's settings against a simulated network, for
 * the Internet lines, the local network, flow control and provider routes. A typical test reads
 * documents into a form, changes the form, turns the difference into edit functions and lets
 * saveGateway apply them to what the gateway holds by then. The assertions then look at the
 * simulator's own documents, not at what the app believes. Many tests run once through the cloud
 * and once on site. The gateway, both network records and the phone's Wi-Fi are shared, so changes
 * carry over from test to test unless a test puts them back.
 */
import { formBaseline } from '#/core/changes/formBaseline';
import { overlays } from '#/core/overlays';
import { configure } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { type Fault, useFaultyLine } from '#/model/faultyLine.fixture';
import { readBlockedApps } from '#/model/scene/smart/blockedAppMoves';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { readCurrentSsid, wifiFindAndConnect } from '#/services/device/phoneWifi';
import { useSimulator } from '#/testing/simulator';
import { leaveWifi } from '../../../../simulator/air';
import type { Device } from '../../../../simulator/world';
import { readPortWarnings } from './askToChangeLines';
import { comesOnline } from './comesOnline';
import { flowFaults, flowFormOf, withFlow } from './flowForm';
import { RECONNECT_MS, readGatewaySettings, saveGateway } from './gatewayConfig';
import { type LanForm, lanFaults, lanFormOf, warningsOf, withLan, withMovedStart, withStart } from './lanForm';
import { configOf, lineFault, withConfig } from './lines';
import { editsOf, type LinesForm, linesFormOf, providerChoices, sharingFault, withCount } from './linesForm';
import { endRoutesToRemovedLines, linesBeyond, readRouteWarnings, readUsers, tellOfRoutes } from './linesGone';
import { saveFirstLine } from './saveFirstLine';
import { saveLan } from './saveLan';
import { readVlanRanges } from './vlanRanges';

const sim = useSimulator({ speed: 100 });
/**
 * The fault hook sees each request and decides its fate: undefined lets it pass, 'lost' carries it
 * out but drops the answer, 'cut' stops it, and an object is given as the answer instead. It stays
 * in force until mend() is called, which a hook may do itself to hit a single request.
 */
const line = useFaultyLine(sim, '/');
const LNID = 'harborview0001';

// Jest hoists this call above the imports, so modules that import the helper get the replacement.
// The rest of the module stays real; just the delay becomes a fixed 60 ms timer, which keeps the
// retries short but still lets other timers run in between.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: () => new Promise((resolve) => setTimeout(resolve, 60)),
}));

let gateway: Device;
let cloud: NetworkRecord;
let site: NetworkRecord;
/**
 * Recognises a request that changes settings by searching its serialised data. The first
 * alternative leaves out the initial letter and has a dot that matches any character, so both
 * "config.set" and "Config_set" count as writes. A new kind of write has to be added here, or the
 * faults below will let it pass unnoticed.
 */
const isWrite = ({ data }: { data: object }) => /onfig.set|dev_config set|setQuickInfo/.test(JSON.stringify(data));

// The sign-in has to come first, since the records are read for the signed-in user. `gateway` is
// the simulator's live device, so a test can both inspect and alter it, while `cloud` and `site`
// are shallow copies that carry the gateway's serial number as main device.
beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  gateway = sim.world.devices.find((device) => device.networkId === LNID && device.productType === 'VUX') as Device;
  const mainDeviceSn = gateway.serialNumber;
  cloud = { ...networkOf(sim, LNID), mainDeviceSn };
  site = { ...(await onSite(sim, LNID)), mainDeviceSn };
});
// A fault that a failed or finished test leaves behind would otherwise disturb the next one.
afterEach(() => line.mend());

/**
 * The form of the lines needs three documents, because the number of lines, the sharing of the
 * load and the division by provider are kept apart on the gateway. Calling it again gives a fresh
 * baseline.
 */
const readForm = async (target: NetworkTarget) => {
  const { network, mllb, route_db } = await readGatewaySettings(target, ['network', 'mllb', 'route_db']);
  return linesFormOf(network, mllb, route_db);
};

describe('Internet lines', () => {
  test('on site, the main device tells whether they lead to the Internet', async () => {
    const [hotel] = sim.world.lans.filter(({ id }) => id === gateway.lanId);
    if (!hotel) throw new Error('There is no hotel.');
    hotel.internet = false;
    expect(await comesOnline({ network: site })).toBe(false);
    // The check is started while the Internet is still off and is awaited only after the timer has
    // switched it on. It can only give true if it asks again after a first negative answer.
    const late = comesOnline({ network: site });
    setTimeout(() => Object.assign(hotel, { internet: true }), 100);
    expect(await late).toBe(true);
    // The original function is taken out before the spy replaces it; calling Date.now inside the
    // mock would recurse without end.
    const { now } = Date;
    let waited = 0;
    const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + waited);
    // Each request pushes the clock 8 seconds ahead and then fails, so long timeouts pass without
    // real waiting. The limit of 30000 allows three requests (24000) but not a fourth (32000). The
    // result is still true: a main device that can't be asked is not taken as proof that the lines
    // are offline.
    line.fault = () => {
      waited += 8000;
      return 'cut';
    };
    expect(await comesOnline({ network: site })).toBe(true);
    expect(waited).toBeLessThan(30000);
    clock.mockRestore();
  });

  test.each([
    ['through the cloud', () => ({ network: cloud, fromNimbo: true })],
    ['on site', () => ({ network: site, fromNimbo: false })],
  ])('%s: four, though the answer is lost, two with a backup, and one again', async (_, targetOf) => {
    // The table holds functions instead of targets, because Jest evaluates it before beforeAll has
    // filled `cloud` and `site`.
    const target = targetOf();
    // Reads a new baseline for each save, so that the edits contain just what `change` does to the
    // present state. It returns the live documents, not a copy.
    const save = async (change: (before: LinesForm) => LinesForm) => {
      const before = await readForm(target);
      await saveGateway(target, editsOf(change(before), before, true));
      return gateway.documents;
    };
    // Writes take effect but appear to fail. The save has to find out by itself that the gateway
    // already holds the new values, and must not reject.
    line.fault = (request) => (isWrite(request) ? 'lost' : undefined);
    // The quotes in the user name and the password are deliberate: both must reach the gateway
    // unaltered. The name is checked after this save, the password after the next one.
    const pppoe = { proto: 'pppoe', user: "it's", password: '"2"', vlanTagging: true, vlanId: '35' };
    const four = await save((before) => {
      const form = withCount(before, 4);
      return {
        ...form,
        lines: form.lines.map((otherLine, index) => (index === 1 ? { ...otherLine, ...pppoe } : otherLine)),
      };
    });
    line.mend();
    // In toMatchObject an empty object matches whatever fields an entry has, but the arrays must
    // have equal length. The {} entries therefore check that there are exactly four lines without
    // fixing their content.
    expect(four.network).toMatchObject({
      wanNum: '4',
      wan: [{}, { username: "it's", tag: '1', vlanid: '35' }, {}, {}],
    });
    expect(four.mllb).toMatchObject({ enable: '1', intf_cnt: 4, weight_list: [{ w: 1 }, {}, {}, { ifname: 'wan3' }] });
    expect(four.flowctrl.list).toHaveLength(4);

    // A colleague gives the first line another kind while the form is open.
    const before = await readForm(target);
    // Written straight into the gateway after `before` was read, so the form still holds the old
    // first line. As the user doesn't touch that line, the save must leave the colleague's static
    // address alone and not write the stale values back.
    gateway.documents.network.wan[0] = { proto: 'static', ipaddr: '10.1.1.2', macaddr: '02:00:00:00:00:01' };
    const two = withCount(before, 2);
    const sharing = { ...two.sharing, mode: 'master' as const, weights: ['1', '3'] };
    await saveGateway(target, editsOf({ ...two, sharing }, before, true));
    expect(gateway.documents.network.wan).toMatchObject([
      { proto: 'static', ipaddr: '10.1.1.2', macaddr: '02:00:00:00:00:01' },
      { proto: 'pppoe', password: '"2"' },
    ]);
    expect(await readForm(target)).toMatchObject({ count: 2, sharing: { mode: 'master', isMain: [true, false] } });

    // With a single line there is nothing left to share, so the save must also switch off the load
    // sharing and the division by provider, not just shorten the list.
    const documents = await save((currentForm) => withCount(currentForm, 1));
    expect(documents).toMatchObject({
      network: { wanNum: '1', wan: [{}] },
      mllb: { enable: '0' },
      route_db: { enable: '0' },
    });
  });

  test('that were added without sharing the load yet can still do so', async () => {
    const target = { network: cloud, fromNimbo: true };
    const { network, mllb } = gateway.documents;
    // Two lines exist here, but the sharing document still counts one and is off. New objects are
    // assigned instead of changing the old ones, so the originals taken above stay intact and can
    // be put back at the end.
    gateway.documents.network = { ...network, wanNum: '2', wan: [{ proto: 'dhcp' }, { proto: 'dhcp' }] };
    gateway.documents.mllb = { enable: '0', mode: 'weight', intf_cnt: 1, weight_list: [{ ifname: 'wan', w: 1 }] };
    const before = await readForm(target);
    const save = (change: object) =>
      saveGateway(target, editsOf({ ...before, sharing: { ...before.sharing, ...change } }, before, true));
    // Changing only the policy must not switch the sharing on. The next save does switch it on,
    // and has to complete the list as well: the count goes from 1 to 2 and an entry for wan1
    // appears.
    await save({ policy: 'sip' });
    expect(gateway.documents.mllb).toMatchObject({ enable: '0', policy: 'sip' });
    await save({ isOn: true });
    expect(gateway.documents.mllb).toMatchObject({ enable: '1', intf_cnt: 2, weight_list: [{}, { ifname: 'wan1' }] });
    Object.assign(gateway.documents, { network, mllb });
  });

  test('address ranges that use a removed one are named, and then use any', async () => {
    const { documents } = sim.world.networks.find(({ lnid }) => lnid === LNID) ?? {};
    const [first, second] = ['WAN', 'WAN1'].map((wanAlias) => ({ wanAlias, wanIp: wanAlias, lanIp: '192.168.60.1' }));
    Object.assign(documents ?? {}, { policyRoutes: [first, second] });
    const target = { network: cloud, fromNimbo: true };
    // WAN2 is asked about too, but no route uses it, so a single warning comes back, for WAN1. It
    // contains the address range, by which the user can recognise the route.
    expect(await readRouteWarnings(target, ['WAN1', 'WAN2'])).toEqual([expect.stringContaining('192.168.60.1')]);
    // A line whose removal got no answer.
    expect(await readUsers(target, linesBeyond(1))).toEqual([{ line: 'WAN1', names: ['192.168.60.1'] }]);
    // Only the requests about routes fail. Through the cloud this makes the call reject with the
    // name of the setting. On site the call resolves and one overlay is open afterwards, since the
    // change of the lines itself shouldn't count as failed.
    line.fault = ({ route }) => (route.includes('routemap') ? 'cut' : undefined);
    await expect(endRoutesToRemovedLines(target, ['WAN1'])).rejects.toThrow(I18n.t('sceneApply.policyRouter'));
    await endRoutesToRemovedLines({ network: site, fromNimbo: false }, ['WAN1']);
    expect(overlays.list()).toHaveLength(1);
    // Closing what is open lets the count of one at the end of the test stand for the message of
    // tellOfRoutes alone.
    for (const { id } of overlays.list()) overlays.close(id);
    line.mend();
    await endRoutesToRemovedLines(target, ['WAN1']);
    expect(documents?.policyRoutes).toEqual([first]);
    await tellOfRoutes(target);
    expect(overlays.list()).toHaveLength(1);
  });

  test('on site, the first one can get another type', async () => {
    const before = (await readForm({ network: site, fromNimbo: false })).lines[0] ?? {};
    // Inside this test `line` is the form of an Internet line and hides the faulty connection of
    // the same name.
    const line = {
      ...before,
      proto: 'static',
      ip: '10.9.9.2',
      mask: '255.255.255.0',
      gateway: '10.9.9.1',
      dns: '1.1.1.1',
    };
    const target = { network: site, fromNimbo: false };
    expect(await saveFirstLine(target, line, before, true)).toEqual({ isRouterNow: false });
    // The save also has to bring the app's own record up to date, as pages that show the address
    // read it from there and not from the gateway.
    expect(site.wanInfo).toMatchObject({ ipaddr: '10.9.9.2', dns: '1.1.1.1' });
  });

  describe('when one is unused, and two work with settings that the form would refuse', () => {
    const fixed = { proto: 'static', netmask: '255.255.255.0', gateway: '203.0.113.1' };
    // Builds a list of weights with the gateway's interface names. The first line has no number,
    // because index 0 is falsy and gives an empty suffix: weights(3, 7) yields wan with 3 and wan1
    // with 7.
    const weights = (...all: number[]) => all.map((w, index) => ({ ifname: `wan${index || ''}`, w }));
    const target = () => ({ network: cloud, fromNimbo: true });
    // Sets up a state that the form itself wouldn't accept: the second and third line share the
    // range 203.0.113.x, and the third has no DNS server. The list has four entries while wanNum
    // is 3, so the last account is stored but not in use.
    beforeEach(() => {
      const wan = [
        { proto: 'dhcp' },
        { ...fixed, ipaddr: '203.0.113.2', dns: '1.1.1.1' },
        { ...fixed, ipaddr: '203.0.113.3' },
        { proto: 'pppoe', username: 'spare', password: 'spare' },
      ];
      Object.assign(gateway.documents.network, { wan, wanNum: '3' });
      gateway.documents.mllb = { enable: '1', mode: 'weight', intf_cnt: 3, weight_list: weights(1, 1, 1) };
    });

    test('these are no errors until they are changed', async () => {
      const { lines } = await readForm(target());
      const [firstLine = {}, second = {}, third = {}] = lines;
      // The third argument holds the lines as they were opened. Changing the first line to PPPoE
      // must not be blocked by the old flaws of the other two, or the user couldn't save anything
      // before repairing settings that work.
      expect(
        lineFault([{ ...firstLine, proto: 'pppoe', user: 'u', password: 'p' }, second, third], {}, lines),
      ).toBeUndefined();
      // As soon as the third line is edited, its flaws count. It is called WAN2, since the first
      // line is WAN without a number.
      expect(lineFault([firstLine, second, { ...third, ip: '203.0.113.4' }], {}, lines)).toContain('WAN2');
      // The third line now has its DNS server, so what remains wrong is the range that it shares
      // with the edited second line.
      expect(
        lineFault([firstLine, { ...second, ip: '203.0.113.4' }, { ...third, dns: '1.1.1.1' }], {}, lines),
      ).toBeTruthy();
    });

    test('another weight keeps the unused line, and what another user changes meanwhile', async () => {
      const before = await readForm(target());
      // Another user raises the second weight to 7, sets a policy and takes the fourth line into
      // use after the form was opened. The edits must merge with this: only the first weight
      // differs from the baseline (1 to 3), so 1, 7, 1, 2 becomes 3, 7, 1, 2.
      gateway.documents.mllb = {
        enable: '1',
        mode: 'weight',
        policy: 'sip',
        intf_cnt: 4,
        weight_list: weights(1, 7, 1, 2),
      };
      gateway.documents.network.wanNum = '4';
      const sharing = { ...before.sharing, weights: ['3', '1', '1'] };
      await saveGateway(target(), editsOf({ ...before, sharing }, before, true));
      expect(gateway.documents.network.wan[3]).toMatchObject({ username: 'spare' });
      expect(gateway.documents.mllb).toMatchObject({ policy: 'sip', intf_cnt: 4, weight_list: weights(3, 7, 1, 2) });
      // With three lines in use again, a save that only concerns the policy must not cut the list
      // down to wanNum, or the spare account would be gone.
      gateway.documents.network.wanNum = '3';
      await saveGateway(target(), editsOf({ ...before, sharing: { ...sharing, policy: 'sip' } }, before, true));
      expect(gateway.documents.network.wan).toHaveLength(4);
    });
  });

  test.each([
    ['through the cloud', () => ({ network: cloud, fromNimbo: true })],
    ['on site', () => ({ network: site, fromNimbo: false })],
  ])('%s: before there are more, the user reads which LAN port they take', async (_, targetOf) => {
    const { network, fromNimbo } = targetOf();
    const { documents, ports } = gateway;
    // The positions are counted among the LAN ports alone, because the filter runs before the map.
    // With four LAN ports this gives 0 to 3.
    const places = ports.filter(({ name }) => name.startsWith('LAN')).map((_, index) => index);
    // Builds one VLAN row in the gateway's format: '-1' at the ports in `own`, '1' at the other
    // LAN ports, and one more entry at the end. With four ports, VLAN 45 becomes 1, 1, 1, -1, 0
    // and VLAN 233 the reverse for the LAN ports.
    const rowOf = (vlanid: string, own: number[]) => ({
      vlanid,
      port: [...places.map((index) => (own.includes(index) ? '-1' : '1')), '0'],
    });
    const vlan_port = { list: [rowOf('233', places.slice(0, -1)), rowOf('45', [places.length - 1])] };
    gateway.documents = { network: { wan: [{ proto: 'dhcp' }], lan: [] }, vlan_port };
    const warnings = [await readPortWarnings(network, fromNimbo, 1), await readPortWarnings(network, fromNimbo, 2)];
    // The real documents return before the assertion, so a failed expectation can't leave the
    // small replacement in place for later tests. One line needs no warning; a second one takes
    // the last LAN port, which is LAN3 if there are four, and the warning names the VLAN used
    // there.
    gateway.documents = documents;
    expect(warnings).toEqual([[], [expect.stringMatching(`^LAN${places.length - 1} .*VLAN 45`)]]);
  });

  test('after a change on site that throws the phone off its Wi-Fi, it joins again', async () => {
    await wifiFindAndConnect('HarborView-Staff', 'Staff-2026');
    const target = { network: site, fromNimbo: false };
    const before = await readForm(target);
    const [firstLine, ...otherLines] = before.lines;
    const lines = [{ ...firstLine, proto: 'pppoe', user: 'u', password: 'p' }, ...otherLines];
    let isWritten = false;
    line.fault = (request) => {
      // This check stands before the flag is set, so the write itself still reaches the gateway
      // and just its answer is lost. The phone drops off the Wi-Fi at the request after it, which
      // fails too. From then on the connection works, but only once the phone has joined again.
      if (isWritten) {
        for (const phone of sim.world.phones.values()) leaveWifi(phone);
        line.mend();
      }
      isWritten ||= isWrite(request);
      return isWritten ? 'lost' : undefined;
    };
    await saveGateway(target, editsOf({ ...before, lines }, before, true));
    expect(await readCurrentSsid()).toBe('HarborView-Staff');
    expect(gateway.documents.network.wan[0]).toMatchObject({ proto: 'pppoe', username: 'u' });
  });

  test('that conflict with the network are refused, and the reason names the conflict', () => {
    const [dhcp, fixed] = [
      { wanName: 'WAN', proto: 'dhcp' },
      { wanName: 'WAN1', proto: 'static' },
    ];
    const address = { ip: '192.168.10.9', mask: '255.255.255.0', gateway: '192.168.10.1', dns: '1.1.1.1' };
    const lan = [{ vlanid: '7', ipaddr: '192.168.10.1', netmask: '255.255.255.0' }];
    const wireless = { ssidList: [{ ssidName: 'x', vlanId: '20' }] } as never;
    const surroundings = { lan, wireless, mayTag: true };
    const tagged = (vlanId: string) => [{ ...dhcp, vlanTagging: true, vlanId }];
    expect(lineFault([dhcp, { ...fixed, ...address }], surroundings)).toContain('192.168.10.1');
    expect(lineFault(tagged('7'), surroundings)).toContain('VLAN 7');
    // The text contains a word joiner, an invisible character that prevents a line break after the
    // hyphen. A plain "Wi-Fi" wouldn't match.
    expect(lineFault(tagged('20'), surroundings)).toContain('Wi-\u2060Fi');
    // Without mayTag the same VLAN 7 is no conflict, although the local network uses it.
    expect(lineFault(tagged('7'), { lan })).toBeUndefined();
    const form = withCount(linesFormOf({ wan: [{}] } as never), 2);
    expect(sharingFault(form)).toBeUndefined();
    // A weight of 0 is refused, and the reason names the line concerned, here the second one.
    expect(sharingFault({ ...form, sharing: { ...form.sharing, weights: ['1', '0'] } })).toContain('WAN1');
  });
});

test.each([
  ['through the cloud', () => ({ network: cloud, fromNimbo: true })],
  ['on site', () => ({ network: site, fromNimbo: false })],
])('%s, changes of the local network and of a line at the same time both stay', async (_, targetOf) => {
  const target = targetOf();
  const before = await readForm(target);
  const form = lanFormOf((await readGatewaySettings(target, ['network'])).network.lan?.[0]);
  // Each run uses its own value. With the same value, the on-site run could pass on what the cloud
  // run had left behind.
  const lease = target.fromNimbo ? '61' : '62';
  const lines = before.lines.map((otherLine) => ({ ...otherLine, proto: 'pppoe', user: lease, password: 'pw' }));
  // Both saves change the same network document. Each passes functions that work on the current
  // document, so neither may write back a copy it read before the other had finished; otherwise
  // the lease or the user name would be lost.
  await Promise.all([
    saveGateway(target, { network: (current) => withLan(current, { ...form, lease }, form) }),
    saveGateway(target, editsOf({ ...before, lines }, before, true)),
  ]);
  const { lan, wan } = gateway.documents.network;
  expect([lan[0].leasetime, wan[0].username]).toEqual([lease, lease]);
});

test('a session that ends between two documents is renewed, and the second is written, too', async () => {
  const target = { network: site, fromNimbo: false };
  const documents = structuredClone(gateway.documents);
  const before = await readForm(target);
  // Picks a number that differs from the present one, so that both the network and the sharing
  // document really have to be written.
  const count = before.count === 3 ? 2 : 3;
  line.fault = (request) => {
    if (!isWrite(request)) return undefined;
    // Mending first limits the fault to the first write. The returned function then ends the
    // gateway's sessions, so the write of the second document meets a session that no longer
    // exists. Both counts must agree in the end.
    line.mend();
    return async () => gateway.sessions.clear();
  };
  await saveGateway(target, editsOf(withCount(before, count), before, true));
  expect(gateway.documents).toMatchObject({ network: { wanNum: `${count}` }, mllb: { intf_cnt: count } });
  gateway.documents = documents;
});

test('a single access point that dials in becomes the router, and its Wi-Fi with it', async () => {
  // The phone moves to another site here and nothing in this test takes it back. Tests on site
  // further down depend on joining the staff Wi-Fi again, either themselves or through a test
  // before them.
  await wifiFindAndConnect('Riverside', 'River-2026');
  const network = await onSite(sim, 'riverside00001');
  const target = { network, fromNimbo: false };
  const before = configOf((await readGatewaySettings(target, ['network'])).network.wan?.[0]);
  const newLine = { ...before, proto: 'pppoe', user: 'bar@isp', password: 'pw' };
  line.fault = (request) => (isWrite(request) ? 'lost' : undefined);
  expect(await saveFirstLine(target, newLine, before, false)).toEqual({ isRouterNow: true });
  const { network: ports, wireless } = await readGatewaySettings(target, ['network', 'wireless']);
  // Dialling in makes the device a router, so its Wi-Fi has to change to 'nat' as well. The field
  // name is spelled as the device's document has it.
  expect([ports.wan, wireless.ssidList]).toMatchObject([[{ username: 'bar@isp' }], [{ fowardType: 'nat' }]]);
});

describe('the local network', () => {
  // The valid form that the cases below vary. Its 250 addresses run from .2 to .251, next to the
  // gateway at .1.
  const before: LanForm = {
    ip: '192.168.10.1',
    mask: '255.255.255.0',
    hasDhcp: true,
    start: '192.168.10.2',
    addressCount: '250',
    lease: '480',
  };
  const otherRanges = {
    wan: [
      { proto: 'dhcp', ipaddr: '10.8.0.2', netmask: '255.0.0.0' },
      { proto: 'static', ipaddr: '10.0.0.2', netmask: '255.255.255.0' },
    ],
    lan: [{}, { vlanid: '20', ipaddr: '192.168.20.1', netmask: '255.255.255.0' }],
  } as never;

  test.each<[string, Partial<LanForm>, keyof LanForm, string]>([
    ['an address at which devices can’t be reached', { ip: '172.50.0.1' }, 'ip', '172.31.'],
    ['the range of a line', { ip: '10.0.0.1' }, 'ip', 'WAN1'],
    ['the range of a VLAN', { ip: '192.168.20.9' }, 'ip', 'VLAN 20'],
    ['more addresses than there are', { addressCount: '254' }, 'addressCount', '253'],
    ['half a number', { lease: '12abc' }, 'lease', 'whole'],
    ['the gateway first', { start: '192.168.10.1', addressCount: '20' }, 'start', '192.168.10.2'],
    ['the gateway in the middle', { ip: '192.168.10.100' }, 'start', 'at most 98'],
    ['the gateway last', { ip: '192.168.10.254', addressCount: '253' }, 'addressCount', 'at most 252'],
    ['the gateway alone', { ip: '192.168.10.254', start: '192.168.10.254', addressCount: '1' }, 'start', 'reserved'],
  ])('refuses %s', (_, change, name, text) => {
    expect(lanFaults({ ...before, ...change }, before, otherRanges)).toEqual({ [name]: expect.stringContaining(text) });
  });

  test('refuses the range of a VLAN that only a Wi-Fi uses, which the gateway doesn’t know', async () => {
    const hotel = sim.world.lans.find(({ id }) => id === gateway.lanId);
    // This VLAN exists only in the Wi-Fi settings, so `otherRanges` doesn't contain it and the
    // fourth argument has to supply it. The entry is removed before the assertion, because the
    // simulated site is shared.
    hotel?.documents.wireless.ssidList.push({ ssidName: 'Terrace', vlanId: '66', wlanId: '14' });
    const vlans = await readVlanRanges(cloud);
    hotel?.documents.wireless.ssidList.pop();
    const fault = { ip: expect.stringContaining('VLAN 66') };
    expect(lanFaults({ ...before, ip: '192.168.66.9' }, before, otherRanges, vlans)).toEqual(fault);
  });

  test('its first address moves along until the user chooses one', () => {
    const movedForm = withMovedStart({ ...before, ip: '192.168.50.1' }, before);
    expect(movedForm.start).toBe('192.168.50.2');
    const ownForm = withStart(movedForm, '192.168.50.100');
    expect(ownForm).toMatchObject({ addressCount: '154' });
    expect(withMovedStart({ ...ownForm, ip: '192.168.60.1' }, before).start).toBe('192.168.50.100');
    expect(warningsOf({ ...ownForm, ip: '192.168.60.1' }, before)).toHaveLength(2);
    expect(warningsOf({ ...before, hasDhcp: false }, before)).toHaveLength(1);
    // If only clients with bound addresses may use the Internet, none can afterwards.
    expect(warningsOf({ ...movedForm, ip: '192.168.50.1' }, before, true)[1]).toContain('nobody has Internet');
    expect(warningsOf({ ...before, mask: '255.255.254.0' }, before, true)).toHaveLength(1);
    expect(warningsOf({ ...before, lease: '60' }, before)).toEqual([]);
  });

  // With 'lost' the gateway moves and the phone never hears of it; with 'cut' the first write
  // doesn't arrive and the second one moves it. Each case has its own address, so that the second
  // case can't find the gateway already there.
  test.each<[string, string, Fault]>([
    ['without an answer', '192.168.76.1', 'lost'],
    ['at the second try', '192.168.77.1', 'cut'],
  ])('that moves %s loses the phone, which joins again and checks the change', async (_, ip, fault) => {
    const target = { network: site, fromNimbo: false };
    await wifiFindAndConnect('HarborView-Staff', 'Staff-2026');
    const { network: ports } = await readGatewaySettings(target, ['network']);
    const form = lanFormOf(ports.lan?.[0]);
    const nextForm = withMovedStart({ ...form, ip }, form);
    line.fault = (request) => {
      if (!isWrite(request)) return undefined;
      // Only the first write is disturbed. The checks and the repeated write that follow need a
      // working connection.
      line.mend();
      return fault;
    };
    // The last argument tells the save where the gateway will be afterwards. The old address stops
    // answering, so the change can only be confirmed at the new one.
    await saveGateway(target, { network: (current) => withLan(current, nextForm, form) }, ip);
    expect(await readCurrentSsid()).toBe('HarborView-Staff');
    expect(gateway.ip).toBe(ip);
    expect(site.lanInfo).toMatchObject({ ipaddr: ip, ipstart: ip.replace(/1$/, '2') });
  });

  test.each([
    ['through the cloud', '192.168.81.1', () => ({ network: cloud, fromNimbo: true })],
    ['on site', '192.168.82.1', () => ({ network: site, fromNimbo: false })],
  ])('that moves %s updates the settings that name its addresses', async (_, ip, targetOf) => {
    const target = targetOf();
    const hotel = sim.world.networks.find(({ lnid }) => lnid === LNID);
    const { network: ports } = await readGatewaySettings(target, ['network']);
    const form = lanFormOf(ports.lan?.[0]);
    const limit = (net: string) => ({ comment: net, ipStart: `${net}.2`, ipEnd: `${net}.251`, isEnable: true });
    const [from, to] = [form.ip, ip].map((address) => address.replace(/\.1$/, ''));
    const rule = (range: string) => ({
      policy: range,
      comment: '',
      applist: ['Blockfall'],
      ip_slots: [range],
      tr_group: '',
    });
    // One limit lies inside the range that moves and one outside it. The first must follow with
    // both ends but keep its comment, which is the user's text even though it looks like an
    // address. The second must stay as it is.
    Object.assign(hotel?.documents ?? {}, {
      flowPolicies: [limit(`${from}`), limit('172.16.9')],
      policyRoutes: [
        { sn: gateway.serialNumber, wanAlias: 'WAN', wanIp: '10.1.1.2', lanIp: form.ip, lanMask: form.mask },
      ],
    });
    gateway.documents.appPolicies = [rule(`${from}.1-${from}.255`), rule(`${from}.7-${from}.9`)];

    await saveLan(target, withMovedStart({ ...form, ip }, form), form, []);
    expect(hotel?.documents).toMatchObject({
      flowPolicies: [{ ...limit(`${to}`), comment: from }, limit('172.16.9')],
      policyRoutes: [{ wanAlias: 'WAN', lanIp: ip }],
    });
    const ranges = gateway.documents.appPolicies.map(({ ip_slots }: { ip_slots: string[] }) => ip_slots[0]);
    // A block that covered the whole old range up to .255 ends at .254 in the new one, the last
    // address a device can have. The narrow range .7 to .9 keeps its numbers and just changes the
    // network.
    expect(ranges).toEqual([`${to}.1-${to}.254`, `${to}.7-${to}.9`]);
  });

  test('a gateway that refuses its list of blocked applications has none only if its firmware is old', async () => {
    // Asks for the blocked applications as if the gateway had the given firmware. The refusal is
    // the same in both cases: with B11 it means that there is no such list, with B16 it must
    // surface as an error, or the user would read that nothing is blocked.
    const blocked = (softwareVersion: string) => {
      const { serialNumber } = gateway;
      const gwLayerDevices = [{ serialNumber, productType: 'VUX', softwareVersion }] as NetworkRecord['gwLayerDevices'];
      return readBlockedApps({ ...site, gwLayerDevices }, false);
    };
    line.fault = ({ data }) => (/content_audit/.test(JSON.stringify(data)) ? { code: 9, msg: 'busy' } : undefined);
    await expect(blocked('VU_3.0(1)B16P10')).rejects.toThrow();
    expect(await blocked('VU_3.0(1)B11P55')).toEqual([]);
  });

  test('that has moved without an answer is found by the next try', async () => {
    const { serialNumber } = gateway;
    const formerIp = '192.168.78.1';
    gateway.ip = formerIp;
    const network: NetworkRecord = { ...site, mainDeviceSn: 'another' };
    network.gwLayerDevices = [{ serialNumber, localIp: formerIp }] as NetworkRecord['gwLayerDevices'];
    const target = { network, fromNimbo: false };
    const form = lanFormOf((await readGatewaySettings(target, ['network'])).network.lan?.[0]);
    const moveTo = (ip: string) =>
      saveGateway(
        target,
        { network: (current) => withLan(current, withMovedStart({ ...form, ip }, form), { ...form, ip: '' }) },
        ip,
      );
    const { time } = RECONNECT_MS;
    // Shortens the wait for the gateway to reappear, which the first try uses up completely. The
    // object is shared with the code that saves, hence the old value is put back below.
    RECONNECT_MS.time = 100;
    // The write still passes at the former address. Once the gateway has moved, its local requests
    // are cut, so the app can't confirm the change: the error names the new address, and the
    // record keeps the former one.
    line.fault = ({ route }) => (gateway.ip !== formerIp && route.startsWith('/lan') ? 'cut' : undefined);
    await expect(moveTo('192.168.99.1')).rejects.toThrow('192.168.99.1');
    expect([gateway.ip, network.gwLayerDevices?.[0]?.localIp]).toEqual(['192.168.99.1', formerIp]);
    line.mend();
    RECONNECT_MS.time = time;
    await wifiFindAndConnect('HarborView-Staff', 'Staff-2026');
    // Reading the network's page replaces the record.
    line.fault = (request) => {
      // The list in the record is exchanged for a copy during the write. Code that kept a device
      // entry from before would update an object nobody reads any more, so the new address must be
      // set in the list the record holds afterwards.
      if (isWrite(request)) network.gwLayerDevices = structuredClone(network.gwLayerDevices);
      return undefined;
    };
    await moveTo('192.168.99.1');
    expect([gateway.ip, network.gwLayerDevices?.[0]?.localIp]).toEqual(['192.168.99.1', '192.168.99.1']);
  });
});

test('bandwidths: only what was changed is written, and a line that the gateway does not know is added', async () => {
  const target = { network: cloud, fromNimbo: true };
  const { flowctrl } = await readGatewaySettings(target, ['flowctrl']);
  // The 2 asks for bands for two lines, though the gateway may list fewer, so the form also has an
  // entry for the second line.
  const form = flowFormOf({ ...flowctrl, tcSwitch: 'on' }, 2);
  const [first, second] = form.bands;
  // Neither a leading zero nor 10001 is accepted as a bandwidth, and each field gets its own
  // reason.
  expect(flowFaults({ ...form, bands: [{ ...first, downloadBand: '010', uploadBand: '10001' } as never] })).toEqual([
    { downloadBand: expect.any(String), uploadBand: expect.any(String) },
  ]);
  // Changed on the gateway after the form was read. Only the download differs from the baseline,
  // so this upload of 77 must survive the save.
  gateway.documents.flowctrl.list[0].uploadBand = '77';
  const list = [{ ...first, downloadBand: '300' }, second] as typeof form.bands;
  await saveGateway(target, { flowctrl: (current) => withFlow(current, { isOn: true, bands: list }, flowctrl) });
  const newBands = [
    { downloadBand: '300', uploadBand: '77' },
    { ifname: 'br-wan1', downloadBand: '100' },
  ];
  expect(gateway.documents.flowctrl).toMatchObject({ tcSwitch: 'on', list: newBands });
});

test('an account that was edited is kept, even if another user has changed the line’s type meanwhile', () => {
  const before = configOf({ proto: 'pppoe', username: 'ann', password: 'old' });
  const editedLine = { ...before, password: 'new' };
  // The new password only makes sense with PPPoE, so the edit brings back the type and the user
  // name along with it. The mtu that just the current line has is kept.
  const currentLine = withConfig({ proto: 'dhcp', mtu: '1400' }, editedLine, before, false);
  expect(currentLine).toEqual({ proto: 'pppoe', username: 'ann', password: 'new', mtu: '1400' });
  // Other changes keep the type that the other user has chosen.
  const taggedLine = { ...before, vlanTagging: true, vlanId: '35' };
  expect(withConfig({ proto: 'dhcp' }, taggedLine, before, true)).toMatchObject({ proto: 'dhcp', vlanid: '35' });
});

test('flow control that another user has switched off stays off when only a bandwidth is changed', () => {
  const opened = { tcSwitch: 'on' as const, list: [{ ifname: 'br-wan', downloadBand: '100', uploadBand: '100' }] };
  // A deep copy is needed because withFlow changes its first argument in place; with a shared list
  // the baseline would change too.
  const current = { ...structuredClone(opened), tcSwitch: 'off' as const };
  const list = [{ ifname: 'br-wan', downloadBand: '300', uploadBand: '100' }];
  // An empty answer has no list to merge into and must be an error. In the next call isOn equals
  // the opened state, so it is no change by the user and the other user's 'off' wins.
  expect(() => withFlow({}, { isOn: true, bands: list }, opened)).toThrow();
  withFlow(current, { isOn: true, bands: list }, opened);
  expect(current).toMatchObject({ tcSwitch: 'off', list });
});

test('a second line that an earlier try has removed comes back with its account', () => {
  const second = { proto: 'pppoe', username: 'ann@isp', password: 'pw' };
  const before = linesFormOf({ wanNum: '2', wan: [{ proto: 'dhcp' }, second] } as never, {}, {});
  const current = { wanNum: '1', wan: [{ proto: 'dhcp' }] };
  // The baseline says that one line is in use, but its `lines` still hold both. The second
  // therefore looks unchanged, and its account must be written nonetheless, as the gateway no
  // longer has it.
  editsOf(before, { ...before, count: 1 }, false).network?.(current as never);
  expect(current).toMatchObject({ wanNum: '2', wan: [{ proto: 'dhcp' }, second] });
});

test('a gateway’s own names of providers stay if the lines are not divided by provider', () => {
  configure({ edition: 'default' });
  const ports = { wanNum: '2', wan: [{}, {}] } as never;
  const routes = { enable: '1' as const, isp_list: [{ isp: 'one' }, { isp: 'other' }] };
  const before = linesFormOf(ports, {}, routes);
  // The edits are built under the 'default' edition and run after the switch to 'intl'. Only the
  // division by provider may be turned off; the names in the list belong to the gateway and stay,
  // although the number of lines changes.
  const edits = editsOf(withCount(before, 3), before, false);
  configure({ edition: 'intl' });
  edits.network?.(ports);
  const current = structuredClone(routes);
  edits.route_db?.(current);
  expect(current).toEqual({ ...routes, enable: '0' });
});

test('if a gateway refuses one of two parts through the cloud, the user reads that the other was saved', async () => {
  const target = { network: cloud, fromNimbo: true };
  const before = await readForm(target);
  // The code is 0 and the status is FINISH, so the answer looks like a success. Just the text at
  // the third command shows the refusal, and the save has to look for it there.
  const cliResponseList = [{ command: 'a' }, { command: 'b' }, { command: 'c', response: 'too many' }];
  const refusal = { code: 0, webCliEchoList: [{ status: 'FINISH', cliResponseList }] };
  line.fault = (request) => (isWrite(request) ? refusal : undefined);
  const edits = editsOf(withCount(before, before.count === 4 ? 3 : 4), before, true);
  await expect(saveGateway(target, edits)).rejects.toThrow(/Only a part was saved: too many/);
});

test('a gateway with its own names of providers gets none of ours', () => {
  configure({ edition: 'default' });
  const ports = { wanNum: '2', wan: [{}, {}] } as never;
  const before = linesFormOf(ports, {}, { enable: '0', isp_list: [{ isp: '自动' }, { isp: '自动' }] });
  const sharing = { ...before.sharing, byProvider: true, providers: ['电信', '联通'] };
  const edits = editsOf({ ...before, sharing }, before, false);
  configure({ edition: 'intl' });
  edits.network?.(ports);
  const routes = { isp_list: [{ isp: '自动' }] };
  edits.route_db?.(routes);
  expect(routes).toEqual({ enable: '1', isp_list: [{ isp: '电信' }, { isp: '联通' }] });
  // The names are compared when the edit runs, not when the form is read. A gateway that has since
  // got names of its own makes the edit throw and list them, instead of having them overwritten.
  expect(() => edits.route_db?.({ isp_list: [{ isp: 'one' }, { isp: 'other' }] })).toThrow('one, other');
  expect(providerChoices(['one', 'other', 'one'])).toEqual(['one', 'other']);
});

test('an answer without lines is an error, not one free line', () => {
  expect(() => linesFormOf({ wanNum: '1' } as never)).toThrow();
});

test('a second line of which only a part was saved can be taken back', () => {
  const before = linesFormOf({ wanNum: '1', wan: [{ proto: 'dhcp' }] } as never);
  const sentForm = withCount(before, 2);
  const current = { wanNum: '2', wan: [{ proto: 'dhcp' }, { proto: 'dhcp' }] };
  const takenForm = withCount(sentForm, 1);
  // Compared with `before` alone, one line against one line would be no change and the second line
  // would stay on the gateway. The baseline therefore also has to consider the form that was sent,
  // with its two lines.
  editsOf(takenForm, formBaseline(takenForm, before, [sentForm]), false).network?.(current as never);
  expect(current).toMatchObject({ wanNum: '1', wan: [{ proto: 'dhcp' }] });
});

test('the user can take back a part of what was sent, and change something else at once', () => {
  const current = { wanNum: '2', wan: [{ proto: 'static', ipaddr: '10.1.1.9', dns: '1.1.1.1' }, { proto: 'dhcp' }] };
  const before = linesFormOf({ wanNum: '1', wan: [{ ...current.wan[0], ipaddr: '10.1.1.2' }] } as never);
  // Array.with returns a new array, so `before` and the sent forms don't affect one another.
  const withLine = (form: LinesForm, fields: object) => ({
    ...form,
    lines: form.lines.with(0, { ...form.lines[0], ...fields }),
  });
  // The count is 2 in the first attempt and back at 1 in the second, while the address differs in
  // both. Looking at just one of them could miss something that may already be on the gateway.
  const sentForms = [withLine(withCount(before, 2), { ip: '10.1.1.9' }), withLine(before, { ip: '10.1.1.9' })];
  const form = withLine(before, { dns: '8.8.8.8' });
  editsOf(form, formBaseline(form, before, sentForms), false).network?.(current as never);
  expect(current).toEqual({
    wanNum: '1',
    wan: [{ proto: 'static', ipaddr: '10.1.1.2', dns: '8.8.8.8', gateway: '', netmask: '' }],
  });

  const opened = { tcSwitch: 'on' as const, list: [{ ifname: 'br-wan', downloadBand: '100', uploadBand: '100' }] };
  const latest = { ...opened, list: [{ ifname: 'br-wan', downloadBand: '300', uploadBand: '100' }] };
  const sentFlow = flowFormOf(latest);
  const flow = flowFormOf({ ...opened, list: [{ ifname: 'br-wan', downloadBand: '100', uploadBand: '33' }] });
  // The user has returned the download to 100, which equals the opened value, while the gateway
  // already holds the 300 that was sent. Only the baseline built from `sentFlow` shows that 100
  // must be written, together with the new upload of 33.
  withFlow(latest, flow, opened, formBaseline(flow, flowFormOf(opened), [sentFlow]));
  expect(latest).toMatchObject({ tcSwitch: 'on', list: flow.bands });
});
