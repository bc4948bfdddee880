import { I18n } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { kestroReLogin } from '#/model/onSite/reLogin';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { useJumpingTime, withoutPauses } from '#/testing/faultInjection/time';
import { useSimulator } from '#/testing/simulator';
import { isNameUnsure, setNetworkName } from './setNetworkName';
import { setNetworkPassword } from './setNetworkPassword';

const sim = useSimulator();
const line = useFaultyLine(sim);
useJumpingTime();

const tryNewPassword = async () => {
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
};

test('a new password whose answer the cloud never gave still opens the devices', () => withoutPauses(tryNewPassword()));

const tryNewName = async () => {
  const hotel = networkOf(sim, 'harborview0001');
  const former = hotel.networkName ?? '';
  const inCloud = () => sim.world.networks.find(({ lnid }) => lnid === hotel.lnid)?.name;
  line.fault = ({ route }) => (/name$/.test(route) ? 'lost' : undefined);
  await expect(setNetworkName(hotel, 'Grand Hotel')).rejects.toThrow(I18n.t('common.notSeenYet'));
  line.mend();
  expect([inCloud(), hotel.networkName]).toEqual(['Grand Hotel', former]);
  // Then the old name can be saved, too.
  expect(isNameUnsure(hotel)).toBe(true);
  await setNetworkName(hotel, former);
  expect([inCloud(), isNameUnsure(hotel)]).toEqual([former, false]);
};

test('after a new name without an answer, the old one can be saved again', () => withoutPauses(tryNewName()));
