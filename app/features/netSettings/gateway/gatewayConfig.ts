import { Unanswered } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { atDevice } from '#/model/onSite/deviceSession';
import { movePassword } from '#/model/onSite/knownPasswords';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import {
  type ConfigDevice,
  type ConfigEdits,
  gatewayOf,
  mainDeviceOf,
  readDeviceConfigs,
  writeDeviceConfig,
} from '#/model/settings/deviceConfig';
import { passwordOf } from '#/model/settings/ssidSigns';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { isRefusal } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { readCurrentSsid, wifiFindAndConnect, wifiSsidLinkCheck } from '#/services/device/phoneWifi';
import type { Ssid } from '#/services/device/wireless';

/** `isMain`: the network's main device, which may be another one than its gateway. */
type GatewayTarget = NetworkTarget & { isMain?: boolean };

/** The access points use a router outside the network, until one of them dials in or has a fixed address. */
export const hasNoRouter = ({ gwLayerDevices, masterList, mainProductType }: NetworkRecord): boolean =>
  !gwLayerDevices?.length && (masterList?.[0]?.productType ?? mainProductType) === 'KIV';

const otherGateway = ({ network, isMain }: GatewayTarget) => {
  const gateway = isMain ? undefined : network.gwLayerDevices?.[0];
  return gateway?.serialNumber === network.mainDeviceSn ? undefined : gateway;
};

const atConfigDevice = <T>(target: GatewayTarget, work: (device: ConfigDevice) => Promise<T>): Promise<T> => {
  const { network, fromNimbo, isMain } = target;
  if (fromNimbo) return work((isMain ? mainDeviceOf : gatewayOf)(network));
  const gateway = otherGateway(target);
  const onSite = (host: Host, sid: Sid) => work({ host, sid });
  return gateway ? atDevice({ network, item: gateway }, onSite) : atMainDevice(network, onSite);
};

type Module = Parameters<typeof readDeviceConfigs>[2][number];

export const readGatewaySettings = <M extends Module>(target: GatewayTarget, modules: M[]) =>
  atConfigDevice(target, (device) => readDeviceConfigs(target.network, target.fromNimbo, modules, device));

/** A gateway doesn't answer for a while after its lines have changed. */
export const RECONNECT_MS = { every: 3000, time: 60000 };

/** Returns the network's Wi-Fi that the phone is on. */
export const readPhoneWifi = async (target: GatewayTarget): Promise<Ssid | undefined> => {
  const current = await readCurrentSsid();
  if (!current) return undefined;
  const read = await readGatewaySettings({ ...target, isMain: true }, ['wireless']).catch(() => undefined);
  const knownSsid = read?.wireless.ssidList?.find(({ ssidName }) => ssidName === current);
  // On site the phone knows the password itself.
  return knownSsid ?? (target.fromNimbo ? undefined : { ssidName: current });
};

/** Joins the Wi-Fi again, unless the phone has done so by itself. */
export const rejoinWifi = async (wifi: Ssid) => {
  const { ssidName } = wifi;
  if ((await wifiSsidLinkCheck(ssidName)) !== 0) await wifiFindAndConnect(ssidName, passwordOf(wifi));
};

/** The addresses that devices were told to take, by serial number. */
const sentAddresses = new Map<string, Set<string>>();

/** An earlier press without an answer may have moved the device. */
export const notePossibleAddresses = (
  { serialNumber, localIp }: DeviceRecord,
  movesTo: string,
): (string | undefined)[] => {
  const addresses = new Set([movesTo, ...(sentAddresses.get(serialNumber) ?? [])]);
  sentAddresses.set(serialNumber, addresses);
  return [...new Set([localIp, ...addresses])];
};

/** Finds the gateway's record anew each time, because reading the network's page replaces it. */
const setAddress = (target: GatewayTarget, localIp?: string) =>
  void Object.assign(otherGateway(target) ?? {}, { localIp });

const findGateway = async (target: GatewayTarget, gateway: DeviceRecord, movesTo: string) => {
  const { localIp } = gateway;
  for (const address of notePossibleAddresses(gateway, movesTo)) {
    setAddress(target, address);
    if (await readGatewaySettings(target, ['network']).catch(() => undefined)) return address;
  }
  setAddress(target, localIp);
  return localIp;
};

const save = async (target: GatewayTarget, edits: ConfigEdits, movesTo?: string): Promise<void> => {
  const { network, fromNimbo } = target;
  // On site, any change may throw the phone off its Wi-Fi.
  const wifi = movesTo || !fromNimbo ? await readPhoneWifi(target) : undefined;
  const write = () => atConfigDevice(target, (device) => writeDeviceConfig(network, fromNimbo, edits, device));
  const gateway = movesTo ? otherGateway(target) : undefined;
  const from = movesTo && gateway && !fromNimbo ? await findGateway(target, gateway, movesTo) : gateway?.localIp;
  let isAnswered = !(await write()).isUnanswered;
  if (gateway) {
    movePassword(network, from, movesTo);
    setAddress(target, movesTo);
  }
  const isMoving = !!movesTo && !!wifi;
  if (isAnswered && !isMoving) return;

  let address = movesTo;
  const again = async () => {
    if (wifi) await rejoinWifi(wifi);
    if (gateway) setAddress(target, address);
    try {
      const [wasAnswered, asked] = [isAnswered, address];
      isAnswered = !(await write()).isUnanswered;
      address = movesTo;
      // The write that moves the gateway throws the phone off its Wi-Fi: only the next answer shows that it is back.
      return isAnswered && (wasAnswered || !isMoving) && (!gateway || asked === movesTo);
    } catch (error) {
      if (isRefusal(error)) throw error;
      // The gateway may have kept its address.
      address = address === movesTo ? from : movesTo;
      return false;
    }
  };
  const isDone = await poll(again, (done) => done, {
    every: RECONNECT_MS.every,
    until: Date.now() + RECONNECT_MS.time,
  });
  if (isDone) return;
  if (gateway) setAddress(target, from);
  throw isMoving
    ? new Error(I18n.t('createNet.joinAgain', { name: wifi.ssidName, address: movesTo }))
    : new Unanswered();
};

/**
 * Changes the gateway's settings. If no answer comes, writes again what is missing. `movesTo`: the gateway's new address in the
 * network. The phone then needs a new one, too, and joins its Wi-Fi again.
 */
export const saveGateway = (target: GatewayTarget, edits: ConfigEdits, movesTo?: string): Promise<void> =>
  // A scene sets the lines' bandwidth, too.
  withSceneSettled(target.network, target.fromNimbo && !!edits.flowctrl, () => save(target, edits, movesTo));
