/*
 * Runs the firmware upgrade from the phone against a simulator: first the choice of firmware, then
 * the list and its files, then upgrades of simulated devices, and last the wait for a restarted
 * device. The tests share the store's firmware list, the phone's document folder and the
 * simulator's devices, so their order matters. The first download leaves a file and a list entry
 * that later tests start from, and `on site` installs that same entry. A test that changes a
 * device, the settings or a mock therefore has to put back what the next ones need.
 */
import { waitFor } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { configure, developmentSettings } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { phoneUpgradesOf } from '#/model/devices/phoneUpgrades';
import { onSite } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { files } from '#/platform/files';
import { useSimulator } from '#/testing/simulator';
import { joinWifi, mainDeviceOf } from '../../../../simulator/air';
import type { Device, Lan } from '../../../../simulator/world';
import type { DevFirmwareEntry } from './DevFirmwareEntry';
import { downloadFirmware, fetchDeviceVersionRemind, findUpgrade, getStoreData } from './firmwareCatalogue';
import { firmWareExistLocal, heldFirmware, isNeedUpgrade } from './firmwareNeed';
import { awaitVersion, upgradeOnSite } from './upgradeOnSite';
import { doDeviceUpGrade } from './uploadFirmware';

const sim = useSimulator({ speed: 300 });
/**
 * By `isOlder` this reads as build 2, the number after the last P before the comma, so any higher
 * build counts as newer, whatever its release.
 */
const OLD = 'X62P2, Release(06186202)';
/**
 * Nothing keeps the controller, so this signal can't abort and the downloads run to their end.
 */
const never = new AbortController().signal;
/**
 * Replaces the whole list. Entries that a test leaves out are gone until the cloud is asked again.
 */
const hold = (list: Partial<DevFirmwareEntry>[]) => store.dispatch(appActions.setDevFirmwareList(list));
const entry = (versionCode: string, supportPids: string, more: Partial<DevFirmwareEntry> = {}) => ({
  devType: supportPids,
  versionCode,
  supportPids,
  fileName: 'a.tar.gz',
  fileSize: 3,
  ...more,
});

beforeAll(() => {
  for (const kind of ['log', 'debug'] as const) jest.spyOn(console, kind).mockImplementation(() => {});
});

// Each row has the list, then the device's model, hardware and software, then the version code of
// the expected target. Hardware 1.10 is looked up as `M::1.10` and `M::1.xx`, but 10.0 gives
// `M::10.xx` and finds nothing. Texts that can't be read become NaN, which is never smaller, so no
// upgrade is offered. In the last row the cloud's B1P5 makes the upgrade necessary, yet the target
// is the held entry, with B1P5 in its `newVersion`; hence B1P2.
test.each<[string, DevFirmwareEntry[], [string, string, string], string | undefined]>([
  ['all hardware of the first number', [entry('B1P5', 'M::1.xx')], ['M', '1.10', 'B1P2'], 'B1P5'],
  ['another hardware', [entry('B1P5', 'M::1.xx')], ['M', '10.0', 'B1P2'], undefined],
  ['no hardware', [entry('B1P5', 'M::1.xx,M')], ['M', '', 'B1P2'], 'B1P5'],
  ['a blank in the list', [entry('B1P5', 'A::1.00, M::1.00')], ['M', '1.00', 'B1P2'], undefined],
  ['two that fit', [entry('B1P5', 'M'), entry('B1P9', 'M')], ['M', '', 'B1P2'], 'B1P5'],
  ['a newer build on the device', [entry('B1P5, Release(9)', 'M')], ['M', '', 'B1P6, Release(1)'], undefined],
  ['a newer release', [entry('B1P5, Release(07)', 'M')], ['M', '', 'B1P5, Release(5)'], 'B1P5, Release(07)'],
  ['no release to compare', [entry('B1P5, Release(07)', 'M')], ['M', '', 'B1P5'], undefined],
  ['an unreadable version', [entry('B1P5', 'M')], ['M', '', ''], undefined],
  ['a newer one in the cloud', [entry('B1P2', 'A', { newVersion: entry('B1P5', 'M') })], ['M', '', 'B1P2'], 'B1P2'],
])('firmware is needed or not: %s', async (_, list, device, version) => {
  hold(list);
  expect((await isNeedUpgrade(...device)).target?.versionCode).toBe(version);
});

test('a file comes only from the cloud, of the stated size and with its checksum', async () => {
  // With an empty list, each entry from the cloud is new, which is what makes `isNeedDownload`
  // true.
  hold([]);
  expect(await fetchDeviceVersionRemind()).toMatchObject({
    code: 0,
    isNeedDownload: true,
    firmIdx: ['VU', 'KIV', 'LOQ', 'PYK01', 'PYK50', 'PYK300'],
  });
  const [listed] = heldFirmware() as [DevFirmwareEntry];
  // Each fault is laid over the good entry, so it is the only reason to fail. The checksum's first
  // digit becomes 1 if it was 0, and 0 otherwise, so it surely differs. The name with a slash is
  // already refused by `firmwarePath`, before the download starts.
  const wrong: Partial<DevFirmwareEntry>[] = [
    { downloadUrl: 'https://example.com/VU_X62P5.tar.gz' },
    { downloadUrl: `${sim.url}/cloud4/firmware/nothing` },
    { fileSize: listed.fileSize + 1 },
    { sha256: listed.sha256?.replace(/^./, (digit) => (digit === '0' ? '1' : '0')) },
    { fileName: '../a.tar.gz' },
  ];
  for (const fault of wrong) {
    await expect(downloadFirmware({ ...listed, ...fault }, () => {}, never)).rejects.toThrow();
    // A file reaches this folder only after its size and checksum are checked, so a failed
    // download must leave nothing here.
    expect(await files.list(files.documentFolder)).toEqual([]);
  }
  await downloadFirmware(listed, () => {}, never);
  expect(heldFirmware()[0]).toMatchObject({ devType: 'VU', status: 'finish' });
});

test('a newer version takes the place of the held one, with its file', async () => {
  const [held] = heldFirmware() as [DevFirmwareEntry];
  // Turns the downloaded file into an older one: it gets another name, and the list is told that
  // it is X62P3. The cloud's version then differs from the held one and is put into `newVersion`.
  await files.move(`${files.documentFolder}${held.fileName}`, `${files.documentFolder}before.tar.gz`);
  hold([{ ...held, versionCode: 'X62P3', fileName: 'before.tar.gz' }]);
  expect(await fetchDeviceVersionRemind()).toMatchObject({ isNeedDownload: true });
  expect(heldFirmware()[0]).toMatchObject({ status: 'upgrade', newVersion: { versionCode: held.versionCode } });
  const hasFile = async () => (await isNeedUpgrade('VU50-P', '1.10', OLD)).target?.existFirmwareFile;
  const [older] = heldFirmware() as [DevFirmwareEntry];
  await files.move(`${files.documentFolder}before.tar.gz`, `${files.documentFolder}${held.fileName}`);
  // The old file may have the name of the new one.
  hold([{ ...older, fileName: held.fileName }]);
  // A file of the right name and size is there, but it stands for the old version as long as both
  // entries share the name.
  expect(await hasFile()).toBe(false);
  await downloadFirmware(heldFirmware()[0] as DevFirmwareEntry, () => {}, never);
  expect(await hasFile()).toBe(true);
  expect(heldFirmware()[0]).toMatchObject({ versionCode: held.versionCode, status: 'finish' });
  expect(heldFirmware()[0]?.newVersion).toBeUndefined();
  // `keepFile` deletes the replaced file only if no entry uses its name. Here old and new share
  // it, so without that check the fresh download would be lost.
  expect((await files.list(files.documentFolder)).map(({ name }) => name)).toEqual([held.fileName]);
});

test('without an answer of the cloud, nobody knows whether there is newer firmware', async () => {
  // The device already runs the listed version. Nothing newer is held, so `findUpgrade` has to ask
  // the cloud.
  const device = ['VU50-P', '1.10', heldFirmware()[0]?.versionCode] as const;
  expect(await findUpgrade(...device)).toEqual({ needUpgrade: false, isUnsure: false });
  configure(developmentSettings('http://127.0.0.1:9'));
  expect(await findUpgrade(...device)).toEqual({ needUpgrade: false, isUnsure: true });
  // The tests on site fetch firmware again, and need the simulator's cloud for it.
  configure(developmentSettings(sim.url));
});

test('a file that was cut off is fetched again', async () => {
  const [held] = heldFirmware() as [DevFirmwareEntry];
  await files.writeText(`${files.documentFolder}cut.tar.gz`, 'cut');
  hold([held, { ...held, devType: 'cut', fileName: 'cut.tar.gz' }]);
  expect((await getStoreData()).map(({ status }) => status)).toEqual(['finish', 'download']);
  // `getStoreData` doesn't wait for the deletion, so the file may still be there. The answer is
  // false either way, because its size is wrong.
  expect(await firmWareExistLocal({ ...held, fileName: 'cut.tar.gz' })).toBe(false);
});

describe('on site', () => {
  let hotel: NetworkRecord;
  let gateway: Device;
  let target: DevFirmwareEntry & { existFirmwareFile: boolean };
  // Runs after the tests above, and takes over the entry whose file they left on the phone.
  beforeAll(async () => {
    hotel = await onSite(sim, 'harborview0001');
    gateway = sim.world.devices.find(({ productClass }) => productClass === 'VU50-P') as Device;
    target = { ...(heldFirmware()[0] as DevFirmwareEntry), existFirmwareFile: true };
  });

  /** A device from the list, with the firmware that the phone can bring to it. */
  const offered = async (model: string) => {
    const { deviceList } = await getDevicesList(hotel, false);
    const device = deviceList.find(({ productClass }) => productClass === model) as DeviceRecord;
    // Called twice: the first target says what to download, and the second, read after the
    // download, has `existFirmwareFile` set.
    const find = () => findUpgrade(model, device.hardwareVersion, device.softwareVersion);
    await downloadFirmware((await find()).target as DevFirmwareEntry, () => {}, never);
    const { target: targetVersion } = (await find()) as { target: typeof target };
    const held = sim.world.devices.find(({ serialNumber }) => serialNumber === device.serialNumber);
    return { held, given: { network: hotel, device, targetVersion } };
  };

  test('a smart switch refuses a file with a wrong password', async () => {
    const { held, given } = await offered('LQ26-P');
    await expect(upgradeOnSite({ ...given, kestroSid: 'wrong' }, () => {})).rejects.toThrow();
    // It must still run the old version also for a later test, which upgrades the same model and
    // would otherwise be offered nothing.
    expect(held?.software).toBe(OLD);
  });

  const neighbour = () => mainDeviceOf(sim.world, sim.world.lans.find(({ id }) => id === 'office') as Lan) as Device;

  /** While a device restarts, the phone is on the neighbour's Wi-Fi for a moment. */
  const roaming = () => {
    // With a password of its own, the neighbour would count a failed login if the phone sent it
    // one of the hotel's.
    neighbour().password = 'Other-2026';
    let looks = 0;
    return (percent: number) => {
      if (percent <= 50) return;
      // The first report above 50 percent finds `looks` at 0 and moves the phones to the
      // neighbour; later ones bring them back to the hotel.
      const name = looks++ ? hotel.mainSsid : 'MapleStreet';
      for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, `${name}`);
    };
  };

  test('a switch is found again even if the main device has restarted, too, and no neighbour gets a password', async () => {
    const { held, given } = await offered('LQ18-P');
    const roam = roaming();
    await upgradeOnSite(given, (percent) => {
      // Ends the sessions on the main device at each report in this phase, so one from before the
      // upgrade is of no more use.
      if (percent > 50) gateway.sessions.clear();
      roam(percent);
    });
    expect(held?.software).toBe(given.targetVersion.versionCode);
    expect(neighbour().failedLogins).toBe(0);
  });

  test.each(['LQ26-P', 'KIV40'])('%s takes its file itself, and is followed until it is done', async (model) => {
    const { held, given } = await offered(model);
    // The file took its time to come.
    gateway.sessions.clear();
    const installing: string[] = [];
    await upgradeOnSite(given, (percent) => percent > 50 && installing.push(...phoneUpgradesOf(hotel)));
    expect(held?.software).toBe(given.targetVersion.versionCode);
    // Comparing sets ignores how often progress was reported, but fails if no upgrade was noted,
    // or one of another device.
    expect(new Set(installing)).toEqual(new Set([held?.serialNumber]));
    await waitFor(() => expect(phoneUpgradesOf(hotel)).toEqual([]));
  });

  test('firmware for another model is not sent, and a refused file not installed', async () => {
    // No device is given, so the main device is meant, and its model VU50-P isn't in this list.
    const other = { ...target, supportPids: 'KIV24::1.xx' };
    await expect(upgradeOnSite({ network: hotel, targetVersion: other }, () => {})).rejects.toThrow('VU50-P');
    const elsewhere = { network: hotel, targetVersion: target, sn: 'QKVUX00000001' };
    await expect(upgradeOnSite(elsewhere, () => {})).rejects.toThrow(gateway.serialNumber);
    // Stays set on the simulated device until the next test clears it.
    gateway.documents.firmware = 'refused';
    await expect(upgradeOnSite({ network: hotel, targetVersion: target }, () => {})).rejects.toThrow('refused');
    expect(gateway.software).not.toBe(target.versionCode);
  });

  test('it ends when the device has come back with the new version', async () => {
    gateway.documents.firmware = undefined;
    const told: number[] = [];
    const session = { kestroSid: hotel.kestroUserToken };
    const roam = roaming();
    await upgradeOnSite({ network: hotel, targetVersion: target, ...session }, (percent) => {
      told.push(percent);
      roam(percent);
    });
    expect(gateway.software).toBe(target.versionCode);
    expect(neighbour().failedLogins).toBe(0);
    expect(told).toContain(50);
    // A second upgrade has nothing to do.
    const since = gateway.startTime;
    await upgradeOnSite({ network: hotel, targetVersion: target }, () => {});
    // An unchanged start time shows that the device wasn't restarted.
    expect(gateway.startTime).toBe(since);
    expect(overlays.list()).toEqual([]);
  });

  test('another try never repeats a refused password, and the right one is typed once', async () => {
    // The answers in order: the user cancels twice, then types the right password. A fourth
    // question would get undefined, too.
    const typed = [undefined, undefined, 'Changed-2027'];
    const asked = jest.spyOn(overlays, 'show').mockImplementation((entry) => {
      if (entry.kind === 'password') entry.answer(typed.shift());
      return {} as never;
    });
    Object.assign(gateway, { password: 'Changed-2027', failedLogins: 0 });
    const network = { ...hotel, mainDeviceSn: gateway.serialNumber };
    const upgrade = () => upgradeOnSite({ network, targetVersion: target }, () => {});
    for (const _ of [1, 2]) await expect(upgrade()).rejects.toThrow(I18n.t('localUpgrade.noPassword'));
    // Both tries failed, but only the first sent the stored password. The second went straight to
    // the question.
    expect(gateway.failedLogins).toBe(1);
    for (const _ of [1, 2]) await upgrade();
    // Four tries, three questions: the last try used the password remembered from the third.
    expect(asked).toHaveBeenCalledTimes(3);
    // The next test signs in with the hotel's stored password again.
    gateway.password = hotel.kestroPassword ?? '';
    asked.mockRestore();
  });

  test('a second file is not sent while the first waits to be installed', async () => {
    gateway.documents.uploadedImage = target.versionCode;
    // Signs in anew, as the gateway's earlier sessions were cleared above.
    const { kestroUserToken = '' } = await onSite(sim, 'harborview0001');
    const fault = await doDeviceUpGrade('192.168.110.1', kestroUserToken, gateway.serialNumber, target, () => {});
    expect(fault).toContain('being installed already');
  });
});

const away = undefined;
test.each<[string, (string | undefined)[], string | undefined]>([
  ['comes back with the new one', ['P2', away, away, 'P5'], undefined],
  ['keeps the old one', ['P2', away, 'P2'], 'still runs P2'],
  ['does not restart', ['P2'], 'not come back'],
  ['stays away', ['P2', away], 'not come back'],
])('a device that %s', async (_, versions, fault) => {
  let count = 0;
  const read = async () => {
    // The last state repeats for good: `['P2', away]` gives P2 once and then no answer until the
    // limit. A device that stays at P2 without a gap counts as not restarted, which is why the
    // second and third rows expect different texts.
    const software = versions[Math.min(count++, versions.length - 1)];
    if (!software) throw new Error('no answer');
    return { software };
  };
  const waiting = awaitVersion(read, 'P2', 'P5', () => {}, { every: 2, settled: 20, limit: 200 });
  if (fault) await expect(waiting).rejects.toThrow(fault);
  else await waiting;
});
