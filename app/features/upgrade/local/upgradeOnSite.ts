import { Canceled } from '#/core/changes/Canceled';
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { commonDelay } from '#/core/helpers/time';
import type { Routes } from '#/core/navigation';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import { forgetPhoneUpgrade, notePhoneUpgrade, USUAL_UPGRADE_MS } from '#/model/devices/phoneUpgrades';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { networkStore } from '#/model/store/networkStore';
import { _loginLoqDevice } from '#/model/switch/loginSwitch';
import { syncListOf } from '#/model/sync/syncNetworks';
import { hasSessionEnded } from '#/services/device/DeviceError';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import type { DevFirmwareEntry } from './DevFirmwareEntry';
import { isMadeFor, isOlder, newestOf } from './firmwareNeed';
import { openSession } from './openSession';
import { doDeviceUpGrade, doLoqUpGrade } from './uploadFirmware';

type UpgradeParams = Routes['DeviceUpgrade'];
type RunningFirmware = { model?: string; hardware?: string; software?: string; sn?: string };

type DeviceAccess = {
  /** What runs on the device now. */
  read: () => Promise<RunningFirmware>;
  /** Returns '' or why it failed. */
  send: (firmware: DevFirmwareEntry, sn: string, onProgress: (percent: number) => void) => Promise<string>;
};

/** Ends the waiting: longer would change nothing. */
class FinalError extends Error {}

/**
 * Returns functions that read the firmware version of a gateway, router or access point, and send it new firmware.
 * `read` signs in if there is no session, or if the device has ended it, as it does when it restarts. It asks the user
 * if no known password fits. `send` uses the session of the last `read`.
 */
const accessToDevice = ({ network, device, sn, kestroSid, isCreateNet }: UpgradeParams): DeviceAccess => {
  const isMain = !device || device.serialNumber === network?.mainDeviceSn;
  const host = (!isMain && device.localIp) || network?.mainDeviceUrl || settings.endpoints.kestro;
  const expectedSn = device?.serialNumber ?? sn ?? network?.mainDeviceSn;
  let sid = kestroSid;
  let password = network?.kestroPassword ?? (isCreateNet ? DEVICE_FACTORY_PASSWORD : undefined);
  const readInfo = () => kestroSysinfoUrl(host, sid);
  const signInAndReadInfo = async () => {
    const session = await openSession(host, { lnid: network?.lnid, kestroPassword: password }, expectedSn);
    if (!session) throw new FinalError(I18n.t('localUpgrade.noPassword'));
    ({ sid, password } = session);
    return readInfo();
  };
  const read = async () => {
    const readWithSession = () =>
      readInfo().catch((error) => {
        if (hasSessionEnded(error)) return signInAndReadInfo();
        throw error;
      });
    const info = await (sid ? readWithSession() : signInAndReadInfo());
    const { product_class: model, hardware_version: hardware, software_version: software, serial_num: sn } = info;
    return { model, hardware, software, sn };
  };
  return { read, send: (firmware, sn, onProgress) => doDeviceUpGrade(host, sid ?? '', sn, firmware, onProgress) };
};

/**
 * Returns functions that read the firmware version of a smart switch, and send it new firmware. The switch doesn't
 * report its version, but the network's main device knows it.
 */
const accessToSmartSwitch = ({
  network,
  device,
  sn = device?.serialNumber ?? '',
  kestroSid,
}: UpgradeParams): DeviceAccess => ({
  read: async () => {
    const readInfo = async () => (network ? getDeviceInfo(network, false, sn) : { msg: '', data: undefined });
    let { data, msg } = await readInfo();
    if (!data && network) {
      // Perhaps only the main device's session has ended: if the switch powers it, it has restarted, too.
      await atMainDevice(network, kestroSysinfoUrl);
      ({ data, msg } = await readInfo());
    }
    if (!data) throw new Error(msg || I18n.t('localUpgrade.getDeviceFailed'));
    const hardware = data.hardwareVersion ?? device?.hardwareVersion ?? device?.hardware;
    return { model: data.productClass, hardware, software: data.softwareVersion, sn };
  },
  send: async (firmware, _, onProgress) => {
    const switchDevice = { ...device, serialNumber: sn, productType: 'LOQ', ip: device?.localIp ?? '' };
    const login = async () => {
      const { kestroUserToken, msg } = await _loginLoqDevice(switchDevice, network ?? {}).catch((error) => {
        throw error instanceof Canceled ? new Error(I18n.t('localUpgrade.noPassword')) : error;
      });
      if (!kestroUserToken) throw new Error(msg || I18n.t('localUpgrade.getDeviceFailed'));
      return kestroUserToken;
    };
    const token = kestroSid || (await login());
    return new Promise((end, fail) => {
      // This promise only tells whether the upload has begun. `end` is called when it ends.
      const begin = doLoqUpGrade(switchDevice.ip, token, sn, firmware, onProgress, end);
      begin.then((fault) => fault && end(fault), fail);
    });
  },
});

const RESTART_TIMES_MS = { every: 5000, settled: 60000, limit: 10 * 60000 };

/**
 * Waits until the device runs the new version, while it installs it and restarts. Throws if it keeps the old one or
 * stays away. `tell` gets the milliseconds since the start.
 */
export const awaitVersion = async (
  read: DeviceAccess['read'],
  oldVersion: string,
  newVersion: string,
  tell: (elapsed: number) => void,
  { every, settled, limit } = RESTART_TIMES_MS,
) => {
  const startedAt = Date.now();
  let wasAway = false;
  let backSince = 0;
  for (let now = startedAt; now - startedAt < limit; now = Date.now()) {
    await commonDelay(every);
    tell(Date.now() - startedAt);
    try {
      const { software = oldVersion } = await read();
      if (software !== oldVersion && !isOlder(software, newVersion)) return;
      // Until it restarts, it still reports the old one.
      if (wasAway) backSince ||= Date.now();
      if (backSince && Date.now() - backSince >= settled) {
        throw new FinalError(I18n.t('localUpgrade.stillOld', { version: software }));
      }
    } catch (error) {
      if (error instanceof FinalError) throw error;
      wasAway = true;
      backSince = 0;
    }
  }
  throw new Error(I18n.t('localUpgrade.notBack'));
};

/** Sending the file is the first half of the progress, installing it the second. */
export const SENT_PERCENT = 50;

/**
 * Notes that the upgrade is over, and reads the network's state again: the list of projects was last read while the
 * device was away, and would call it offline.
 */
const renewNetworkState = async (sn: string, network: UpgradeParams['network']) => {
  if (network) await syncListOf(network);
  forgetPhoneUpgrade(sn);
  if (network) await networkStore.updateNetwork({ lnid: network.lnid });
};

/**
 * Sends firmware from the phone to a device, and waits until the device runs it. `tell` gets the percentage. Throws
 * with a text for the user. Does nothing if the device has the version already.
 */
export const upgradeOnSite = async (params: UpgradeParams, tell: (percent: number) => void): Promise<void> => {
  const { network, device, targetVersion } = params;
  const isOnWifi = async () => (await checkWifiConnect(network?.ssidList, network?.mainSsid)).success;
  const wasOnWifi = await isOnWifi();
  const expectedSn = device?.serialNumber ?? params.sn;
  const firmware = newestOf(targetVersion);
  const deviceAccess =
    (device?.product ?? device?.productType) === 'LOQ' ? accessToSmartSwitch(params) : accessToDevice(params);
  const { model = '', hardware, software = '', sn = '' } = await deviceAccess.read();
  // Another device may have the address by now.
  if (!isMadeFor(firmware, model, hardware) || (expectedSn && expectedSn !== sn)) {
    throw new Error(I18n.t('localUpgrade.otherDevice', { model, sn }));
  }
  if (!isOlder(software, firmware.versionCode)) return;
  const fault = await deviceAccess.send(firmware, sn, (percent) => tell((percent * SENT_PERCENT) / 100));
  if (fault) throw new Error(fault);
  // While the device is away, the phone may join another network, which must not get this one's passwords.
  const readAgain = async () => {
    if (wasOnWifi && !(await isOnWifi())) throw new Error('on another Wi-Fi');
    const current = await deviceAccess.read();
    if (current.sn !== sn) throw new Error(`${current.sn} answers`);
    return current;
  };
  notePhoneUpgrade(network?.lnid, sn);
  await awaitVersion(readAgain, software, firmware.versionCode, (elapsed) =>
    tell(Math.min(99, SENT_PERCENT + ((100 - SENT_PERCENT) * elapsed) / USUAL_UPGRADE_MS)),
  ).finally(() => void renewNetworkState(sn, network));
};
