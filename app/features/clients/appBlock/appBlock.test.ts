import {
  checkIpSegment,
  deletePolicies,
  newRange,
  rangeOf,
  readPolicies,
  type StoredPolicy,
  savePolicy,
} from '#/model/clients/appPolicies';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import * as relay from '#/services/cloud/commandRelay';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';

test.each([
  ['10.0.0.9-10.0.0.10', ''],
  ['10.0.0.5 - 10.0.0.5', ''],
  ['10.0.0.10-10.0.0.9', 'below'],
  ['10.0.0.1', 'two addresses'],
  ['10.0.0.1-', 'valid'],
  ['10.0.0.1-10.0.0.9-10.0.0.12', 'valid'],
])('the range %s is checked', (range, fault) => {
  if (fault) expect(checkIpSegment(range)).toContain(fault);
  else expect(checkIpSegment(range)).toBe('');
});

test.each([
  ['10.20.7.1', '10.20.7.1-10.20.7.255'],
  [undefined, '192.168.110.1-192.168.110.255'],
])('a new rule behind the gateway at %s is for %s', (localIp, range) => {
  expect(newRange({ lnid: 'office', gwLayerDevices: [{ localIp } as DeviceRecord] })).toBe(range);
});

describe('blocked applications', () => {
  const sim = useSimulator({ speed: 50 });
  let network: NetworkRecord;

  beforeAll(async () => {
    jest.spyOn(console, 'log').mockImplementation(() => {});
    await signIn();
    network = networkOf(sim, 'maplestreet001');
    network.mainDeviceSn = sim.world.devices.find(({ networkId }) => networkId === network.lnid)?.serialNumber;
  });

  test('a rule for everybody can be narrowed to a range', async () => {
    const edit = { comment: "Anna's", applist: ['Blockfall'], range: '10.0.0.1-10.0.0.9', times: 'All times' };
    const send = jest.spyOn(relay, 'webcliSendCommand');
    await savePolicy(network, true, edit);
    const line = expect.stringMatching(/^dev_sta set -m content_audit {2}'{.*} '$/);
    expect(send.mock.lastCall?.slice(0, 2)).toEqual([[network.mainDeviceSn], [line]]);
    const [newPolicy] = await readPolicies(network, true);
    const everybody = { ...(newPolicy as NonNullable<typeof newPolicy>), ip_name: '所有IP' };
    expect(rangeOf(everybody)).toBe('1.1.1.1-255.255.255.255');
    await savePolicy(network, true, edit, everybody);
    const [narrowedPolicy] = await readPolicies(network, true);
    expect(narrowedPolicy).toMatchObject({ policy: everybody.policy, comment: "Anna's" });
    expect(rangeOf(narrowedPolicy as typeof everybody)).toBe(edit.range);
    await deletePolicies(network, true, [everybody]);
    expect(await readPolicies(network, true)).toEqual([]);
  });

  test('an edit leaves what a colleague has changed meanwhile, and ranges that the form does not show', async () => {
    const edit = { comment: '', applist: ['Blockfall', 'Chatter'], range: '10.0.0.1-10.0.0.9', times: 'All times' };
    await savePolicy(network, true, edit);
    const [before] = (await readPolicies(network, true)) as [StoredPolicy];
    const gateway = sim.world.devices.find(({ serialNumber }) => serialNumber === network.mainDeviceSn) as Device;
    const [storedPolicy] = gateway.documents.appPolicies;
    const ip_slots = [edit.range, '10.0.0.20-10.0.0.29'];
    Object.assign(storedPolicy, { applist: [...edit.applist, 'Streamly'], tr_group: '周末', ip_slots });
    await savePolicy(network, true, { ...edit, comment: 'Kids', applist: ['Blockfall'] }, before);
    const expectedPolicy = { comment: 'Kids', applist: ['Blockfall', 'Streamly'], tr_group: '周末', ip_slots };
    expect(await readPolicies(network, true)).toMatchObject([expectedPolicy]);
    await deletePolicies(network, true, [before]);
    await expect(savePolicy(network, true, edit, before)).rejects.toThrow('Somebody else');
  });

  test('all rules are deleted in one request', async () => {
    const edit = { comment: '', applist: ['Blockfall'], range: '10.0.0.1-10.0.0.9', times: 'All times' };
    await savePolicy(network, true, edit);
    await savePolicy(network, true, { ...edit, applist: ['Chatter'] });
    const policies = await readPolicies(network, true);
    const send = jest.spyOn(relay, 'webcliSendCommand').mockClear();
    await deletePolicies(network, true, policies);
    const deletions = send.mock.calls.filter(([, line]) => `${line}`.includes('ca_del_app_policy'));
    expect([policies.length, deletions.length, await readPolicies(network, true)]).toEqual([2, 1, []]);
  });
});
