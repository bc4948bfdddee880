import { Urls } from '#/core/constants/Urls';
import { perpareCreateNetData } from '#/model/create/perpareCreateNetData';
import type { NewDevices } from '#/model/create/types';
import { useSimulator } from '#/testing/simulator';
import { devicesAt } from '../../../../simulator/air';
import type { Device } from '../../../../simulator/world';
import { canLearn, hearAccount } from './learnAccount';

const sim = useSimulator({ speed: 20 });

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
});

test('the account comes from the old router, also after the user has looked for its cable for long', async () => {
  sim.world.newPhone.ssid = '@Tolvar-m7F3A';
  const { network, kestroSid } = (await perpareCreateNetData(
    Urls.kestro,
    'pelvo',
    'pelvo',
    '@Tolvar-m7F3A',
  )) as NewDevices;
  const [mainDevice] = network.masterList ?? [];
  if (!mainDevice) throw new Error('no main device');
  const [gateway] = devicesAt(sim.world, 'new') as [Device];
  const learn = () => hearAccount({ networkData: network, mainDevice, kestroSid });
  expect(canLearn(network)).toBe(true);
  expect(await learn()).toBeUndefined();
  gateway.documents.oldRouter = { username: 'villa@isp', password: 'pw' };
  gateway.sessions.clear();
  expect(await learn()).toEqual({ user: 'villa@isp', password: 'pw' });
});
