import { atMainDevice } from '#/components/network/mainDeviceSession';
import { askDevicePassword } from '#/components/overlay/askDevicePassword';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { openUnasked, openWithPassword } from '#/model/onSite/knownPasswords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { DeviceError, sessionEnded } from '#/services/device/DeviceError';
import type { DeviceResult, Host, Sid } from '#/services/device/deviceCommand';
import type { DevicePage } from './devicePage';
import { loginRouter } from './loginRouter';

// On site: work with a session at a device. One that has ended is renewed, once.

type Device = Pick<DevicePage, 'network' | 'item'>;

const ENDED = 401;

/** What a device answered, or a failure with its text. */
export const demand = <T extends Pick<DeviceResult, 'code' | 'data'> & { msg?: string }>(reply: T): T => {
  const { code, msg } = reply;
  // The web API itself says 2 when a session has ended.
  if (code !== 0) throw new DeviceError(msg || I18n.t('utils.deviceRefused'), code === 2 ? ENDED : code);
  return reply;
};

const openSession = async (network: NetworkRecord, { localIp = '' }: DeviceRecord, isGateway: boolean) => {
  const { open } = deviceAt(localIp);
  const ask = () => askDevicePassword(I18n.t('createNet.needCorrectDevicePwd'));
  const sid =
    (await openUnasked(network, localIp, open)) ??
    // What an access point adds to its page is not worth a question.
    (isGateway ? (await openWithPassword({}, open, ask))?.opened : undefined);
  if (!sid) throw new DeviceError(I18n.t('domain.passwordError'), ENDED);
  return sid;
};

const logins = new Map<string, Promise<string>>();

/** Whoever needs a session at the same time waits for the same one. */
const login = (network: NetworkRecord, device: DeviceRecord, isGateway: boolean) => {
  const { serialNumber } = device;
  const session =
    logins.get(serialNumber) ?? openSession(network, device, isGateway).finally(() => void logins.delete(serialNumber));
  logins.set(serialNumber, session);
  return session;
};

/** Any one device with the web API: only the main device shares the network's session. */
export const atDevice = async <T>(
  { network, item }: Device,
  work: (host: Host, sid: Sid) => Promise<T>,
): Promise<T> => {
  const { serialNumber } = item;
  if (!network.mainDeviceSn || serialNumber === network.mainDeviceSn) return atMainDevice(network, work);
  const gateway = network.gwLayerDevices?.find((one) => one.serialNumber === serialNumber);
  const device = gateway ?? item;
  const { localIp = '', kestroSid } = device;
  if (kestroSid) {
    try {
      return await work(localIp, kestroSid);
    } catch (error) {
      if (!sessionEnded(error)) throw error;
    }
  }
  device.kestroSid = await login(network, device, !!gateway);
  return work(localIp, device.kestroSid);
};

/** A command-line router, whose calls tell in their `code` how they went. */
export const atRouter = async <T extends { code: number; msg?: string }>(
  { network, item }: Device,
  work: (address: string, sid: string) => Promise<T>,
): Promise<T> => {
  const once = () => work(item.localIp ?? '', item.kestroSid ?? '');
  const reply = item.kestroSid ? await once() : undefined;
  if (reply && reply.code !== ENDED) return reply;
  if (!(await loginRouter(network, item))) throw new DeviceError(I18n.t('domain.passwordError'), ENDED);
  return once();
};
