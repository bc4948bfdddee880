import { I18n, setLanguage } from '#/core/text/I18n';
import { onSite, signIn } from '#/model/signIn.fixture';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { allSceneList } from './sceneTables';
import { triggerNeighbor } from './triggerNeighbor';

const sim = useSimulator();
const LNID = 'harborview0001';

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  await withTenant({}, async () => {});
});

test('the names of the scenes follow the language', async () => {
  const names = () => allSceneList.map(({ name }) => name);
  const english = names();
  expect(new Set(english).size).toBe(allSceneList.length);
  await setLanguage('zh');
  expect(names()).not.toEqual(english);
  await setLanguage('en');
});

test('the cloud gets the devices and switches around the main device; a wrong password ends the attempt at once', async () => {
  const main = sim.world.devices.find(({ networkId }) => networkId === LNID);
  const network = {
    ...(await onSite(sim, LNID)),
    mainDeviceSn: main?.serialNumber,
    mainProductType: main?.productType,
  };
  expect(await triggerNeighbor(network)).toEqual({ success: true, msg: '' });
  const told = main?.documents.neighbours as { devSn?: string; devSN?: string }[];
  expect(told.some(({ devSN }) => devSN)).toBe(true);
  expect(told.filter(({ devSn }) => devSn)).toHaveLength(3);

  if (main) main.documents.neighbours = undefined;
  // The device has the new password, but its answer was lost.
  const tried = { ...network, kestroPassword: 'old-2026', triedPassword: network.kestroPassword };
  expect(await triggerNeighbor(tried)).toMatchObject({ success: true });

  if (main) main.documents.neighbours = undefined;
  const failed = await triggerNeighbor({ ...network, kestroPassword: 'wrong-2026' });
  expect(failed).toEqual({ success: false, msg: I18n.t('sceneConfig.loginDeviceFail') });
  expect(main?.documents.neighbours).toBeUndefined();
});
