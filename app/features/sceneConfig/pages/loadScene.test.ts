import { Mendable } from '#/components/screen/recoveryAction';
import { navigate } from '#/core/navigation';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { mayOnlyLook } from '#/model/share/isShared';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { loadScene } from './loadScene';

jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), navigate: jest.fn() }));

const sim = useSimulator({ speed: 50 });

beforeAll(() => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
});

test('if devices are offline, the error names them and leads to the reason', async () => {
  await signIn();
  const network = networkOf(sim, 'harborview0001');
  const source = { network, sceneSelected: 'hotel', masterType: 'ovra', isFirstEnter: false, hasScene: true } as const;
  const failure = await loadScene(source, () => {}).catch((error) => error);
  expect(failure).toBeInstanceOf(Mendable);
  const off = sim.world.devices.filter((device) => device.networkId === network.lnid && device.status !== 'ON');
  expect(off).toHaveLength(2);
  for (const { hostName } of off) expect(failure.message).toContain(hostName);
  failure.onAction();
  expect(navigate).toHaveBeenCalledWith('NetOffDevInfo', expect.objectContaining({ network }));
});

test('a user without write access sees the scene, too', async () => {
  const network = { ...networkOf(sim, 'maplestreet001'), isShared: true, syncNimboStatus: 'SYNCOK' as const };
  const guest = sim.world.accounts.find(({ email }) => email === 'owner@example.com');
  const share = { accountId: guest?.id ?? 0, privilege: 'READ' as const, shareCode: 'L00K', since: 0 };
  sim.world.networks.find(({ lnid }) => lnid === network.lnid)?.shares.push(share);
  await signIn('owner@example.com');
  expect(await mayOnlyLook(network)).toBe(true);
  await perpareCommonData(network, true, false);
  const source = { network, sceneSelected: 'office', masterType: 'ovra', isFirstEnter: false, hasScene: true } as const;
  expect((await loadScene(source, () => {})).loqDevList).not.toEqual([]);
});
