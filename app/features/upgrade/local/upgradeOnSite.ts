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

type Given = Routes['DeviceUpgrade'];
type Self = { model?: string; hardware?: string; software?: string; sn?: string };

type Target = {
  /** What runs on the device now. */
  read: () => Promise<Self>;
  /** Returns '' or why it failed. */
  send: (firmware: DevFirmwareEntry, sn: string, onProgress: (percent: number) => void) => Promise<string>;
};

/** Waiting longer would change nothing. */
class FinalError extends Error {}

/** A device with the web API. Its session ends when it restarts, so the password is needed a second time. */
const deviceWithApi = ({ network, device, sn, kestroSid, isCreateNet }: Given): Target => {
  const isMain = !device || device.serialNumber === network?.mainDeviceSn;
  const host = (!isMain && device.localIp) || network?.mainDeviceUrl || settings.endpoints.kestro;
  const wanted = device?.serialNumber ?? sn ?? network?.mainDeviceSn;
  let sid = kestroSid;
  let password = network?.kestroPassword ?? (isCreateNet ? DEVICE_FACTORY_PASSWORD : undefined);
  const ask = () => kestroSysinfoUrl(host, sid);
  const askAnew = async () => {
    const session = await openSession(host, { lnid: network?.lnid, kestroPassword: password }, wanted);
    if (!session) throw new FinalError(I18n.t('localUpgrade.noPassword'));
    ({ sid, password } = session);
    return ask();
  };
  const read = async () => {
    const info = await (sid
      ? ask().catch((error) => {
          if (hasSessionEnded(error)) return askAnew();
          throw error;
        })
      : askAnew());
    const { product_class: model, hardware_version: hardware, software_version: software, serial_num: sn } = info;
    return { model, hardware, software, sn };
  };
  return { read, send: (firmware, sn, onProgress) => doDeviceUpGrade(host, sid ?? '', sn, firmware, onProgress) };
};

/** A smart switch doesn't report its firmware, but the network's main device knows it. */
const smartSwitch = ({ network, device, sn = device?.serialNumber ?? '', kestroSid }: Given): Target => ({
  read: async () => {
    const ask = async () => (network ? getDeviceInfo(network, false, sn) : { msg: '', data: undefined });
    let { data, msg } = await ask();
    if (!data && network) {
      // Perhaps only the main device's session has ended: if the switch powers it, it has restarted, too.
      await atMainDevice(network, kestroSysinfoUrl);
      ({ data, msg } = await ask());
    }
    if (!data) throw new Error(msg || I18n.t('localUpgrade.getDeviceFailed'));
    const hardware = data.hardwareVersion ?? device?.hardwareVersion ?? device?.hardware;
    return { model: data.productClass, hardware, software: data.softwareVersion, sn };
  },
  send: async (firmware, _, onProgress) => {
    const self = { ...device, serialNumber: sn, productType: 'LOQ', ip: device?.localIp ?? '' };
    const login = async () => {
      const { kestroUserToken, msg } = await _loginLoqDevice(self, network ?? {}).catch((error) => {
        throw error instanceof Canceled ? new Error(I18n.t('localUpgrade.noPassword')) : error;
      });
      if (!kestroUserToken) throw new Error(msg || I18n.t('localUpgrade.getDeviceFailed'));
      return kestroUserToken;
    };
    const token = kestroSid || (await login());
    return new Promise((end, fail) => {
      const begun = doLoqUpGrade(self.ip, token, sn, firmware, onProgress, end);
      begun.then((fault) => fault && end(fault), fail);
    });
  },
});

const RESTART_TIMES_MS = { every: 5000, settled: 60000, limit: 10 * 60000 };

/** Waits until the device runs the wanted version. Throws if it keeps the old one or stays away. */
export const awaitVersion = async (
  read: Target['read'],
  before: string,
  wanted: string,
  tell: (elapsed: number) => void,
  { every, settled, limit } = RESTART_TIMES_MS,
) => {
  const start = Date.now();
  let wasAway = false;
  let backSince = 0;
  for (let now = start; now - start < limit; now = Date.now()) {
    await commonDelay(every);
    tell(Date.now() - start);
    try {
      const { software = before } = await read();
      if (software !== before && !isOlder(software, wanted)) return;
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

/** The list of projects was last read while the device was away, and would call it offline until it is read again. */
const settle = async (sn: string, network: Given['network']) => {
  if (network) await syncListOf(network);
  forgetPhoneUpgrade(sn);
  if (network) await networkStore.updateNetwork({ lnid: network.lnid });
};

/** Brings firmware from the phone to a device, and waits until the device runs it. */
export const upgradeOnSite = async (given: Given, tell: (percent: number) => void): Promise<void> => {
  const { network, device, targetVersion } = given;
  const isOnWifi = async () => (await checkWifiConnect(network?.ssidList, network?.mainSsid)).success;
  const wasOnWifi = await isOnWifi();
  const wanted = device?.serialNumber ?? given.sn;
  const firmware = newestOf(targetVersion);
  const target = (device?.product ?? device?.productType) === 'LOQ' ? smartSwitch(given) : deviceWithApi(given);
  const { model = '', hardware, software = '', sn = '' } = await target.read();
  // Another device may have the address by now.
  if (!isMadeFor(firmware, model, hardware) || (wanted && wanted !== sn)) {
    throw new Error(I18n.t('localUpgrade.otherDevice', { model, sn }));
  }
  if (!isOlder(software, firmware.versionCode)) return;
  const fault = await target.send(firmware, sn, (percent) => tell((percent * SENT_PERCENT) / 100));
  if (fault) throw new Error(fault);
  // While the device is away, the phone may join another network, which must not get this one's passwords.
  const readAgain = async () => {
    if (wasOnWifi && !(await isOnWifi())) throw new Error('on another Wi-Fi');
    const self = await target.read();
    if (self.sn !== sn) throw new Error(`${self.sn} answers`);
    return self;
  };
  notePhoneUpgrade(network?.lnid, sn);
  await awaitVersion(readAgain, software, firmware.versionCode, (elapsed) =>
    tell(Math.min(99, SENT_PERCENT + ((100 - SENT_PERCENT) * elapsed) / USUAL_UPGRADE_MS)),
  ).finally(() => void settle(sn, network));
};
