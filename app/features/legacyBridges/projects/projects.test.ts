import { commonDelay } from '#/core/helpers/time';
import { overlays } from '#/core/overlays';
import { LocalJsonStore } from '#/core/storage/LocalJsonStore';
import { phoneStorage } from '#/core/storage/phoneStorage';
import { I18n } from '#/core/text/I18n';
import { getUniqueId } from '#/platform/phone';
import { storage } from '#/platform/storage';
import { createBridgeItem, listBridgeItem, readWrittenProjects, submitBridgeChange } from './bridgeProjects';
import { chooseProject } from './currentProject';
import {
  nbDbAddBridgeProject,
  nbDbAddGroup,
  nbDbDeleteGroup,
  nbDbdeleteDevice,
  nbDbdeleteProject,
  nbDbGetDevice,
  nbDbGetDeviceNumberByProject,
  nbDbGetGroupNumberByProject,
  nbDbGetKestroPassword,
  nbDbgetDeviceByProjectId,
  nbDbInsertDevice,
  nbDbUpdateDevice,
} from './nbDb';
import { openBridgeProjects } from './takeOver';

/** Writes that the phone refused, to be repeated. */
const mockLater: (() => Promise<unknown>)[] = [];
jest.mock('#/core/storage/untilDone', () => ({
  untilDone: (work: () => Promise<unknown>) => () => void mockLater.push(work),
}));

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
});

const bridge = (end: string, role = 'CPE') => ({ sn: `SN${end}`, mac: `16:B9:60:00:3C:${end}`, role });

test('a project holds groups, and these hold bridges', async () => {
  expect(nbDbAddBridgeProject('p1', 'Yard', 'g1', 'Gate')).toBeNull();
  expect(nbDbAddBridgeProject('p2', 'Yard', 'g1', 'Gate')).toMatch('already');
  expect(nbDbAddBridgeProject('p1', 'Mill', 'g1', 'Gate')).toMatch('could not');
  expect(nbDbAddGroup('p1', 'g2', 'Crane')).toBe(0);
  expect([nbDbInsertDevice('p1', 'g1', bridge('31', 'AP')), nbDbInsertDevice('p1', 'g2', bridge('32'))]).toEqual([
    0, 0,
  ]);
  expect([nbDbInsertDevice('p1', 'none', bridge('33')), nbDbInsertDevice('none', 'g1', bridge('33'))]).toEqual([
    -1, -1,
  ]);

  const { mac } = bridge('32');
  expect(nbDbGetDevice('p1', 'g1', mac)).toBeNull();
  const found = nbDbGetDevice(null, null, mac);
  expect(found).toMatchObject({ lnid: 'p1', networkName: 'Yard', groupId: 'g2', groupName: 'Crane' });
  expect(nbDbGetKestroPassword(null, null, mac)).toBe('pelvo');
  expect(nbDbUpdateDevice('p1', null, { mac, pswd: 'Yard-2026', lnid: 'p1', groupId: 'g2' })).toBe(0);
  // Paired anew: what the new record doesn't tell stays.
  expect(nbDbInsertDevice('p1', 'g2', { ...bridge('32'), deviceAliasName: 'Tower' })).toBe(0);
  expect(nbDbGetKestroPassword('p1', 'g2', mac)).toBe('Yard-2026');
  expect(nbDbgetDeviceByProjectId('p1')).toMatchObject([{ role: 'AP' }, { deviceAliasName: 'Tower', sn: 'SN32' }]);
  expect(nbDbgetDeviceByProjectId('p1')[1]).not.toHaveProperty('lnid');

  submitBridgeChange({ lnid: 'p1', networkName: 'Back yard' });
  const [written] = await readWrittenProjects();
  expect(written).toMatchObject({ networkName: 'Back yard', groups: [{ devices: [{}] }, { devices: [{ mac }] }] });
  expect(await phoneStorage.getItem('records:cloudBridgeStore')).not.toContain('Yard-2026');

  expect(nbDbdeleteDevice('p1', 'g1', bridge('31').mac)).toBe(0);
  expect(nbDbGetDeviceNumberByProject('p1', null, 'AP')).toBe(0);
  expect(nbDbDeleteGroup('p1', { groupId: 'g2' })).toBe(0);
  expect([nbDbGetGroupNumberByProject('p1'), nbDbGetDeviceNumberByProject('p1', null, 'CPE')]).toEqual([1, 0]);
  nbDbdeleteProject('p1');
  expect([nbDbDeleteGroup('p1', { groupId: 'g1' }), nbDbgetDeviceByProjectId('p1'), listBridgeItem()]).toEqual([
    -1,
    [],
    [],
  ]);
});

test('if the phone is full, the user is told once that a project is not stored', async () => {
  const errors = jest.spyOn(console, 'error').mockImplementation();
  const full = jest.spyOn(storage, 'setItem').mockRejectedValue(new Error('no room'));
  nbDbAddBridgeProject('full', 'Mill', 'g', 'Gate');
  nbDbAddGroup('full', 'h', 'Crane');
  while (errors.mock.calls.length < 2) await commonDelay(20);
  full.mockRestore();
  errors.mockRestore();
  expect(overlays.list()).toMatchObject([{ entry: { message: I18n.t('createNet2.notStored') } }]);
  nbDbdeleteProject('full');
  await Promise.all(mockLater.splice(0).map((work) => work()));
});

test('a bridge in two projects is taken from the one that is open', () => {
  const { mac } = bridge('51');
  for (const [lnid, networkName] of [
    ['a', 'Old site'],
    ['b', 'New site'],
  ] as const) {
    nbDbAddBridgeProject(lnid, networkName, 'g', 'Gate');
    nbDbInsertDevice(lnid, 'g', bridge('51'));
  }
  chooseProject({ lnid: 'b', networkName: 'New site' });
  expect(nbDbGetDevice(null, null, mac)).toMatchObject({ lnid: 'b' });
  nbDbUpdateDevice(null, null, { mac, deviceAliasName: 'Tower' });
  expect(nbDbGetDevice('a', null, mac)).not.toHaveProperty('deviceAliasName');
  for (const lnid of ['a', 'b']) nbDbdeleteProject(lnid);
});

test('projects of earlier versions are taken over, and stay where they were until they are safe', async () => {
  const older = new LocalJsonStore('NetBridge');
  const entry = (end: string, groupId?: string) => ({ ...bridge(end), groupId, kestropassword: 'Old-2020' });
  const time = '2020-03-04 10:20:30';
  older.push({
    projectName: 'Quay',
    time,
    group: { a: { time, groupName: 'North' }, b: { time, groupName: 'South' } },
    info: {
      '1': { ...entry('41', 'a'), mac: '16:b9:60:00:3c:41', cameras: ['10.0.0.2'], validCameraIP: ['10.0.0.1'] },
      '2': entry('42', 'b'),
      '3': entry('43', 'gone'),
      // Paired again.
      '4': { ...entry('41', 'a'), kestropassword: '', deviceAliasName: 'Crane' },
    },
  });
  // Made in the same second, and without anything in it.
  older.push({ projectName: 'Pier', time, group: null, info: null });
  await older.load();
  // An earlier attempt was interrupted at its beginning.
  const id = `p_${await getUniqueId()}_20200304102030`;
  createBridgeItem('Quay', id);
  createBridgeItem('Pier', `${id}_1`);
  await readWrittenProjects();

  const left = async () => {
    const store = new LocalJsonStore('NetBridge');
    await store.load();
    return store.query().length;
  };
  const errors = jest.spyOn(console, 'error').mockImplementation();
  const locked = jest.spyOn(storage, 'getItem').mockRejectedValue(new Error('locked'));
  const full = jest.spyOn(storage, 'setItem').mockRejectedValue(new Error('no room'));
  const opening = openBridgeProjects();
  while (!mockLater.length) await commonDelay(20);
  locked.mockRestore();
  await Promise.all(mockLater.map((work) => work()));
  await opening;
  full.mockRestore();
  errors.mockRestore();
  expect(await left()).toBe(2);
  await openBridgeProjects();
  expect(await left()).toBe(0);

  const [quay, pier] = listBridgeItem();
  expect([quay, pier]).toMatchObject([
    { lnid: id, networkName: 'Quay', isOldVersion: true },
    { lnid: `${id}_1`, networkName: 'Pier', groups: [] },
  ]);
  expect(quay?.groups).toMatchObject([
    {
      groupName: 'North',
      devices: [
        {
          ...{ mac: '16:B9:60:00:3C:41', deviceAliasName: 'Crane', pswd: 'Old-2020' },
          validCameraIP: ['10.0.0.1', '10.0.0.2'],
        },
      ],
    },
    { groupName: 'South', devices: [{ sn: 'SN42', pswd: 'Old-2020' }] },
    { groupName: 'Other bridges', devices: [{ sn: 'SN43' }] },
  ]);
});
