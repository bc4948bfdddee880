import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { checkIpSegment, deletePolicy, rangeOf, readPolicies, savePolicy } from './appPolicies';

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
    await savePolicy(network, true, edit);
    const [made] = await readPolicies(network, true);
    const everybody = { ...(made as NonNullable<typeof made>), ip_name: '所有IP' };
    expect(rangeOf(everybody)).toBe('1.1.1.1-255.255.255.255');
    await savePolicy(network, true, edit, everybody);
    const [narrowed] = await readPolicies(network, true);
    expect(narrowed).toMatchObject({ policy: everybody.policy, comment: "Anna's" });
    expect(rangeOf(narrowed as typeof everybody)).toBe(edit.range);
    await deletePolicy(network, true, everybody);
    expect(await readPolicies(network, true)).toEqual([]);
  });
});
