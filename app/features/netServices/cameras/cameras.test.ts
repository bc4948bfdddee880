import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { type Fault, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NvrRecord } from '#/services/cloud/cameras';
import { useSimulator } from '#/testing/simulator';
import type { Client, Doc } from '../../../../simulator/world';
import { type CameraInUse, isCameraOnline, readAlarms, readFacts, removeCamera, restartCamera } from './cameraPort';
import { readCamerasByRecorder, readCamerasByTraffic, recogniseCameras } from './cameras';
import { addRecorder, changeRecorder, deleteRecorder, type RecorderFields, readRecorders } from './recorders';
import { closeRemoteAccess, openRemoteAccess, readRecorderAccess } from './remoteAccess';
import { signInToRecorder } from './signIn';

const sim = useSimulator({ speed: 200 });
const line = useFaultyLine(sim);
const open = { stop: false };
let hotel: NetworkRecord;
let recorder: Client;
let fields: RecorderFields;

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  jest.spyOn(console, 'debug').mockImplementation(() => {});
  await signIn();
  hotel = networkOf(sim, 'harborview0001');
  const { lans, clients } = sim.world;
  hotel.gwLayerDevices = [{ serialNumber: lans[0]?.mainSn } as DeviceRecord];
  recorder = clients.find(({ lanId, kind }) => lanId === 'hotel' && kind === 'nvr') as Client;
  fields = {
    nvrName: 'Reception',
    nvrIp: recorder.ip,
    nvrUser: 'admin ',
    nvrPwd: 'Network-2026',
    nvrManufacturer: 'Velwick',
  };
});
beforeEach(() => line.mend());

const stored = (): Doc[] => sim.world.networks.find(({ lnid }) => lnid === hotel.lnid)?.documents.recorders ?? [];
const cameraInUse = async (isOnline: boolean): Promise<CameraInUse> => {
  const camera = (await readCamerasByTraffic(hotel)).find((otherCamera) => otherCamera.isOnline === isOnline);
  if (!camera) throw new Error('no such camera');
  const { mac, name, ...place } = camera;
  return { network: hotel, ipcMac: mac, ipcName: name, ...place };
};

test('the search for cameras goes on until the cloud has finished, and offline ones come first', async () => {
  let asked = 0;
  line.fault = ({ method, route }) =>
    method === 'GET' && route.includes('recognizer') && ++asked < 3 ? { code: 5, msg: 'It has not ended' } : undefined;
  await withShortTimeouts(() => recogniseCameras(hotel, open));
  expect(asked).toBeGreaterThan(2);
  const [dark, ...otherCameras] = await readCamerasByTraffic(hotel);
  expect(dark).toMatchObject({ name: 'Entrance camera', isOnline: false, port: 'Gi14', portId: 13 });
  expect(otherCameras.every(({ isOnline }) => isOnline)).toBe(true);

  line.fault = ({ method }) => (method === 'POST' ? { code: 5, msg: 'Not now' } : undefined);
  await expect(recogniseCameras(hotel, open)).rejects.toThrow('Not now');
});

test('a camera that froze comes back when its port is power-cycled; one that was taken down is removed', async () => {
  const camera = await cameraInUse(false);
  const port = { network: hotel.lnid, identityKey: camera.port, sn: camera.sn, warnType: 7012, createTime: 1 };
  const network = sim.world.networks.find(({ lnid }) => lnid === hotel.lnid);
  if (network) network.documents.warnings = [port, { ...port, identityKey: 'Gi1' }].map((one, id) => ({ ...one, id }));
  expect(await readAlarms(camera)).toHaveLength(1);
  expect(await readFacts(camera)).toMatchObject({ model: 'LQ26-P', up: '0.00', port: { poeStatus: 'On' } });

  await restartCamera(camera);
  await sim.world.clock.wait(31000);
  expect(await isCameraOnline(camera)).toBe(true);

  // It has frozen again: its cable is up, but its recorder gets no pictures.
  const frozen = { mac: camera.ipcMac, online: false };
  line.fault = ({ route }) =>
    route.includes('nvr_ipc') ? { code: 0, ipcList: { [recorder.ip]: [frozen] } } : undefined;
  expect(await isCameraOnline({ ...camera, source: 'recorders' })).toBe(false);
  expect(await isCameraOnline(camera)).toBe(true);

  const client = sim.world.clients.find(
    ({ parentSn, parentPort }) => parentSn === camera.sn && parentPort === camera.port,
  );
  if (client) client.online = false;
  line.fault = ({ method }) => (method === 'DELETE' ? 'lost' : undefined);
  await removeCamera(camera);
  expect(await isCameraOnline(camera)).toBeUndefined();
});

test('a recorder is added once even if answers are lost, and only the user’s changes are written', async () => {
  line.fault = ({ route }) => (route.includes('/nvr/add') ? 'lost' : undefined);
  const progress = {};
  await addRecorder(hotel, fields, progress);
  await addRecorder(hotel, { ...fields, nvrName: 'Lobby' }, progress);
  expect(stored()).toEqual([expect.objectContaining({ ...fields, nvrName: 'Lobby', nvrUser: 'admin' })]);
  const [knownRecorder] = await readRecorders(hotel);
  if (!knownRecorder) throw new Error('no recorder');

  // A refused one that appears later is another user's, too.
  const refusedDraft = {};
  line.fault = ({ route }) => (route.includes('/nvr/add') ? { code: 9, msg: 'busy' } : undefined);
  const colleaguesRecorder = { ...fields, nvrIp: '192.168.110.252', nvrName: 'Cellar' };
  await expect(addRecorder(hotel, { ...colleaguesRecorder, nvrName: 'Gate' }, refusedDraft)).rejects.toThrow('busy');
  line.mend();
  await addRecorder(hotel, colleaguesRecorder);
  const secondTry = addRecorder(hotel, { ...colleaguesRecorder, nvrName: 'Gate' }, refusedDraft);
  await expect(secondTry).rejects.toThrow('“Cellar” has this address');
  const [cellar] = (await readRecorders(hotel)).filter(({ nvrIp }) => nvrIp === colleaguesRecorder.nvrIp);
  if (cellar) await deleteRecorder(hotel, cellar);

  // For another form, it is another user's recorder.
  await expect(addRecorder(hotel, { ...fields, nvrName: 'Garage' })).rejects.toThrow('“Lobby” has this address');
  await addRecorder(hotel, { ...fields, nvrIp: '192.168.110.251', nvrManufacturer: '' });
  const { id = 0, ...unlisted } =
    (await readRecorders(hotel)).find((otherRecorder) => otherRecorder.id !== knownRecorder.id) ?? {};
  expect(unlisted).not.toHaveProperty('nvrManufacturer');
  await expect(changeRecorder(hotel, id, { nvrIp: knownRecorder.nvrIp })).rejects.toThrow('“Lobby” has this address');
  await deleteRecorder(hotel, { id, nvrIp: '192.168.110.251' });

  // A colleague has moved it since it was read.
  Object.assign(stored()[0] ?? {}, { nvrIp: '192.168.110.250' });
  await changeRecorder(hotel, knownRecorder.id, { nvrName: 'Bar' });
  expect(stored()).toMatchObject([{ nvrName: 'Bar', nvrIp: '192.168.110.250', nvrPwd: 'Network-2026' }]);

  line.fault = ({ method }) => (method === 'DELETE' ? 'cut' : undefined);
  await expect(deleteRecorder(hotel, knownRecorder)).rejects.toThrow();
  line.fault = ({ method }) => (method === 'DELETE' ? 'lost' : undefined);
  await deleteRecorder(hotel, knownRecorder);
  await expect(changeRecorder(hotel, knownRecorder.id, { nvrName: 'Bar' })).rejects.toThrow('deleted this recorder');
  // A list that can't be read isn't empty.
  line.fault = () => ({ code: 0 });
  await expect(readRecorders(hotel)).rejects.toThrow();
});

test("a recorder's new password counts as saved only if the cloud confirms it", async () => {
  await addRecorder(hotel, fields);
  const [knownRecorder] = await readRecorders(hotel);
  if (!knownRecorder) throw new Error('no recorder');
  const nvrPwd = ' new ';
  const save = () => changeRecorder(hotel, knownRecorder.id, { nvrPwd });
  const withFault = (fault: Fault) => {
    line.fault = ({ route }) => (route.includes('/nvr/update') ? fault : undefined);
  };
  withFault({ code: 9, msg: 'Not now' });
  await expect(save()).rejects.toThrow('Not now');
  withFault('cut');
  await expect(save()).rejects.toThrow(I18n.t('common.notSeenYet'));
  expect(stored()).toMatchObject([{ nvrPwd: 'Network-2026' }]);
  line.mend();
  await save();
  expect(stored()).toMatchObject([{ nvrPwd }]);
});

test.each([
  ['the right login', {}, { isConnected: true }],
  ['a wrong password', { nvrPwd: 'guessed' }, { isConnected: false, text: expect.stringContaining('refuses') }],
  [
    'a silent address',
    { nvrIp: '192.168.110.3' },
    { isConnected: false, text: expect.stringContaining('No recorder') },
  ],
])('signs in to a recorder with %s', async (_, change, outcome) => {
  for (const otherRecorder of await readRecorders(hotel)) await deleteRecorder(hotel, otherRecorder);
  await addRecorder(hotel, { ...fields, ...change });
  const { nvrIp } = { ...fields, ...change };
  expect(await withShortTimeouts(() => signInToRecorder(hotel, nvrIp))).toMatchObject(outcome);
  const cameras = (await readCamerasByRecorder(hotel)).get(nvrIp);
  expect(!!cameras?.length).toBe(outcome.isConnected);
});

test('signing in to a recorder is given up after ten requests without a result', async () => {
  line.fault = ({ route }) => (route.includes('nvr_status') ? { code: 0, status: 'unconnect' } : undefined);
  const outcome = await withShortTimeouts(() => signInToRecorder(hotel, '192.168.110.3'));
  expect(outcome).toMatchObject({ isConnected: false, text: expect.stringContaining('in time') });
  expect(line.requests.filter(({ route }) => route.includes('nvr_status'))).toHaveLength(10);
});

test('remote access is open until the cloud has closed it', async () => {
  await withShortTimeouts(() => openRemoteAccess(hotel, recorder.ip));
  const access = await readRecorderAccess(hotel, recorder.ip);
  if (!access) throw new Error('no access');
  expect(access.link).toMatch(/^10\.200\.0\.1:\d+$/);

  line.fault = ({ route }) => (route.includes('destroy') ? { code: 5, msg: 'Not now' } : undefined);
  await expect(closeRemoteAccess(hotel, access, recorder.ip)).rejects.toThrow('Not now');
  expect(await readRecorderAccess(hotel, recorder.ip)).toBeDefined();
  line.mend();
  await closeRemoteAccess(hotel, access, recorder.ip);
  expect(await readRecorderAccess(hotel, recorder.ip)).toBeUndefined();

  // It also ends if the recorder is deleted or gets another address.
  const nvrIp = '192.168.110.77';
  const ends = [
    (otherRecorder: NvrRecord) => changeRecorder(hotel, otherRecorder.id, { nvrIp }),
    (otherRecorder: NvrRecord) => deleteRecorder(hotel, otherRecorder),
  ];
  for (const end of ends) {
    for (const otherRecorder of await readRecorders(hotel)) await deleteRecorder(hotel, otherRecorder);
    await addRecorder(hotel, fields);
    await withShortTimeouts(() => openRemoteAccess(hotel, recorder.ip));
    await Promise.all((await readRecorders(hotel)).map(end));
    expect(await readRecorderAccess(hotel, recorder.ip)).toBeUndefined();
  }
  await expect(openRemoteAccess({ ...hotel, gwLayerDevices: [] }, recorder.ip)).rejects.toThrow('no gateway');
});
