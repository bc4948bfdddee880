import { useFaultyLine } from '#/model/faultyLine.fixture';
import { kestroReLogin } from '#/model/onSite/reLogin';
import { onSite, signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { useSimulator } from '#/testing/simulator';
import { setNetworkPassword } from './setNetworkPassword';

const sim = useSimulator();
const line = useFaultyLine(sim);

test('a new password whose answer the cloud never gave still opens the devices', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  const hotel = await onSite(sim, 'harborview0001');
  await networkStore.createNetwork(hotel);
  const stored = () => networkStore.queryNetwork()[0];
  line.fault = ({ route }) => (/password/.test(route) ? 'lost' : undefined);
  await expect(setNetworkPassword({ ...hotel }, 'Network-2026', 'Changed-2026')).rejects.toThrow();
  expect(stored()).toMatchObject({ kestroPassword: 'Network-2026' });
  expect(await kestroReLogin({ ...stored(), lnid: hotel.lnid }, 1, { stop: false })).toBeTruthy();
  expect(stored()).toMatchObject({ kestroPassword: 'Changed-2026', triedPassword: undefined });
});
