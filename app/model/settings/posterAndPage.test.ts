import { I18n } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { takePosterAndPageAlong } from './posterAndPage';
import { readMaterial, saveMaterial } from './posterMaterials';

const sim = useSimulator({ site: 'kuma', speed: 50 });
const line = useFaultyLine(sim);
let library: NetworkRecord;
let documents: Record<string, unknown>;

beforeAll(async () => {
  for (const method of ['log', 'debug'] as const) jest.spyOn(console, method).mockImplementation(() => {});
  await signIn();
  const site = networkOf(sim, 'citylibrary001');
  library = { ...site, tenantName: 'Brightline Networks', mixSceneData: { kumaApOnline: 2 } } as NetworkRecord;
  documents = sim.world.networks.find(({ lnid }) => lnid === library.lnid)?.documents ?? {};
});
beforeEach(() => {
  line.mend();
  documents.posters = [1, 2, 8].map((wlanId) => ({ wlanId, confTemplate: `of ${wlanId}` }));
  documents.portal = { 2: { portalId: '7', ssid: 'Former' } };
});

const crew = { wlanId: 2, ssidName: 'Crew' };

test('a new Wi-Fi gets no poster of a deleted one, and the guests’ Wi-Fi takes its own along', async () => {
  const picture = 'data:image/gif;base64,R0lGODlhAQABAIAAAP8AAP///yH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==';
  for (const wlanId of [1, 2, 8]) {
    const texts = { materialTitle: `Party of ${wlanId}`, materialNote: 'simple' };
    await saveMaterial(library, { wlanId }, 'qrCode', { ...texts, picture: wlanId === 1 ? picture : null }, texts);
  }
  await saveMaterial(library, { wlanId: 8 }, 'conFail', { picture });
  await takePosterAndPageAlong(library, crew, true);
  expect(documents.posters).toMatchObject([{ wlanId: 1 }, { wlanId: 8 }]);
  expect(await readMaterial(library, crew, 'qrCode')).toBeUndefined();

  const guests = { wlanId: 8, ssidName: 'Guests' };
  // After a later step has failed, the user presses again.
  for (let presses = 0; presses < 2; presses++) await takePosterAndPageAlong(library, guests, false, 1);
  expect(documents.posters).toMatchObject([{ wlanId: 1 }, { wlanId: 8, confTemplate: 'of 1' }]);
  const moved = { materialTitle: 'Party of 1', materialUrl: expect.any(String) };
  expect(await readMaterial(library, guests, 'qrCode')).toMatchObject(moved);
  expect(await readMaterial(library, guests, 'conFail')).toBeUndefined();
});

test('the user is told only if a poster or a page of a deleted Wi-Fi may be left', async () => {
  const refuse = (pattern: RegExp) => {
    line.fault = ({ method, route }) =>
      method === 'GET' && pattern.test(route) ? { code: 9, msg: 'The service is busy' } : undefined;
  };
  const save = () => takePosterAndPageAlong(library, crew, true);
  refuse(/qrcode/);
  await expect(save()).rejects.toThrow(`${I18n.t('EditNetInfo.posterStays')} The service is busy`);
  refuse(/portal/);
  await expect(save()).rejects.toThrow(/The Wi-Fi is saved, but not the page.*busy/);
  documents.posters = [];
  refuse(/qrcode/);
  await save();
});
