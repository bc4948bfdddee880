import { getDeviceName } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { DeviceError } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { askDevicePassword } from './askDevicePassword';
import { deviceAt } from './deviceAccess';
import { openUnasked, openWithPassword, rememberPassword } from './knownPasswords';
import { atMainDevice } from './mainDeviceSession';
import { demandSameDevice } from './ownNetwork';
import { tryWith } from './tryWith';
import { demandWifi } from './whyNotOnWifi';

// On site: does work with a session at any device. An expired session is renewed once.

/**
 * Signs in to a device with a password that the network knows, else with one that the user types, if he may be asked.
 */
const openSession = async (network: NetworkRecord, item: DeviceRecord, mayAsk: boolean) => {
  const { localIp = '', serialNumber } = item;
  await demandWifi(network);
  const { open } = deviceAt(localIp);
  const askUser = () =>
    askDevicePassword(I18n.t('NetInfoDetail.passwordOf', { device: getDeviceName(item), sn: serialNumber }));
  const unaskedSid = await openUnasked(network, localIp, open);
  const typedLogin = unaskedSid || !mayAsk ? undefined : await openWithPassword({}, open, askUser);
  const sid = unaskedSid ?? typedLogin?.session;
  if (!sid) throw new DeviceError(I18n.t('domain.passwordError'), 401);
  await demandSameDevice(serialNumber, localIp, sid);
  if (typedLogin) rememberPassword(network, localIp, typedLogin.password);
  return sid;
};

const logins = new Map<string, Promise<string>>();

/** Returns a new session. Calls at the same time share one login. */
const login = (network: NetworkRecord, device: DeviceRecord, mayAsk: boolean) => {
  const key = `${device.serialNumber} ${mayAsk}`;
  const session = logins.get(key) ?? openSession(network, device, mayAsk).finally(() => void logins.delete(key));
  logins.set(key, session);
  return session;
};

type DeviceOfNetwork = { network: NetworkRecord; item: DeviceRecord };
type Work<T> = (host: Host, sid: Sid) => Promise<T>;

/**
 * Does work at any device with the web API. Only the main device uses the network's session. `mayAsk`: whether the user
 * is asked for an unknown password. By default only for a gateway: what an access point adds to its page is not worth a
 * question.
 */
export const atDevice = async <T>({ network, item }: DeviceOfNetwork, work: Work<T>, mayAsk?: boolean): Promise<T> => {
  const { serialNumber } = item;
  if (!network.mainDeviceSn || serialNumber === network.mainDeviceSn) return atMainDevice(network, work);
  const gateway = network.gwLayerDevices?.find((otherDevice) => otherDevice.serialNumber === serialNumber);
  const device = gateway ?? item;
  const { localIp = '', kestroSid } = device;
  const attempt = kestroSid ? await tryWith(() => work(localIp, kestroSid)) : undefined;
  if (attempt && !attempt.isSessionOver) return attempt.finish();
  device.kestroSid = await login(network, device, mayAsk ?? !!gateway);
  return work(localIp, device.kestroSid);
};

/** Does work at the network's gateway, which need not be its main device. */
export const atGateway = <T>(network: NetworkRecord, work: Work<T>, mayAsk?: boolean): Promise<T> => {
  const item = network.gwLayerDevices?.[0];
  return item ? atDevice({ network, item }, work, mayAsk) : atMainDevice(network, work);
};
