import { Unanswered } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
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

/** A network's gateway. `isMain`: its main device instead, which may be another one. */
type GatewayTarget = NetworkTarget & { isMain?: boolean };

/** The access points use a router outside the network, until one of them dials in or has a fixed address. */
export const hasNoRouter = ({ gwLayerDevices, masterList, mainProductType }: NetworkRecord): boolean =>
  !gwLayerDevices?.length && (masterList?.[0]?.productType ?? mainProductType) === 'KIV';

/** Returns the gateway if it isn't the network's main device. */
const separateGatewayOf = ({ network, isMain }: GatewayTarget) => {
  const gateway = isMain ? undefined : network.gwLayerDevices?.[0];
  return gateway?.serialNumber === network.mainDeviceSn ? undefined : gateway;
};

const atConfigDevice = <T>(target: GatewayTarget, work: (device: ConfigDevice) => Promise<T>): Promise<T> => {
  const { network, fromNimbo, isMain } = target;
  if (fromNimbo) return work((isMain ? mainDeviceOf : gatewayOf)(network));
  const gateway = separateGatewayOf(target);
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
  const name = await readCurrentSsid();
  if (!name) return undefined;
  const settings = await readGatewaySettings({ ...target, isMain: true }, ['wireless']).catch(() => undefined);
  const storedSsid = settings?.wireless.ssidList?.find(({ ssidName }) => ssidName === name);
  // On site the phone knows the password itself.
  return storedSsid ?? (target.fromNimbo ? undefined : { ssidName: name });
};

/** Joins the Wi-Fi again, unless the phone has done so by itself. */
export const rejoinWifi = async (wifi: Ssid) => {
  const { ssidName } = wifi;
  if ((await wifiSsidLinkCheck(ssidName)) !== 0) await wifiFindAndConnect(ssidName, passwordOf(wifi));
};

/** Sets where the gateway is asked. Finds its record anew each time, because reading the network's page replaces it. */
const setAddress = (target: GatewayTarget, localIp?: string) => {
  const gateway = separateGatewayOf(target);
  if (gateway) gateway.localIp = localIp;
};

/**
 * Looks for the gateway at these addresses, and returns the one at which it answers. From then on it is asked there.
 */
const findGateway = async (target: GatewayTarget, addresses: (string | undefined)[]) => {
  const oldAddress = separateGatewayOf(target)?.localIp;
  for (const address of addresses) {
    setAddress(target, address);
    if (await readGatewaySettings(target, ['network']).catch(() => undefined)) return address;
  }
  setAddress(target, oldAddress);
  return undefined;
};

/**
 * Changes the gateway's settings. If no answer comes, or the gateway moves to the address `movesTo`, the phone joins
 * its Wi-Fi again and writes what is missing. Throws if the gateway still doesn't answer after a minute.
 */
const save = async (target: GatewayTarget, edits: ConfigEdits, movesTo?: string): Promise<void> => {
  const { network, fromNimbo } = target;
  // On site, any change may throw the phone off its Wi-Fi.
  const wifi = movesTo || !fromNimbo ? await readPhoneWifi(target) : undefined;
  const isMoving = !!movesTo && !!wifi;
  const gateway = movesTo ? separateGatewayOf(target) : undefined;
  const oldAddress = gateway?.localIp;
  /** The main device is asked at an address that all devices have, this gateway at its own. */
  const hasOwnAddress = !!gateway && !fromNimbo;
  /** Sends the changes that are missing. Returns whether an answer came. */
  const write = async () => {
    const result = await atConfigDevice(target, (device) => writeDeviceConfig(network, fromNimbo, edits, device));
    return !result.isUnanswered;
  };

  // An earlier try without an answer may have moved the gateway already.
  if (hasOwnAddress) await findGateway(target, [oldAddress, movesTo]);
  let isAnswered = await write();
  if (gateway) {
    movePassword(network, oldAddress, movesTo);
    setAddress(target, movesTo);
  }
  if (isAnswered && !isMoving) return;

  /** Joins the Wi-Fi again and writes once more. Returns whether the gateway has answered where it is to stay. */
  const writeAgain = async () => {
    if (wifi) await rejoinWifi(wifi);
    const address = hasOwnAddress ? await findGateway(target, [movesTo, oldAddress]) : movesTo;
    const wasAnswered = isAnswered;
    try {
      isAnswered = await write();
    } catch (error) {
      if (isRefusal(error)) throw error;
      return false;
    }
    // The first answer may be to the write that moves the gateway, which throws the phone off its Wi-Fi. The second
    // one shows that the phone is back.
    return isAnswered && address === movesTo && (wasAnswered || !isMoving);
  };
  const until = Date.now() + RECONNECT_MS.time;
  if (await poll(writeAgain, (isDone) => isDone, { every: RECONNECT_MS.every, until })) return;

  if (gateway) setAddress(target, oldAddress);
  throw isMoving
    ? new Error(I18n.t('createNet.joinAgain', { name: wifi.ssidName, address: movesTo }))
    : new Unanswered();
};

/**
 * Changes the gateway's settings. If no answer comes, writes again what is missing. `movesTo`: the gateway's new
 * address in the network. The phone then needs a new one, too, and joins its Wi-Fi again.
 */
export const saveGateway = (target: GatewayTarget, edits: ConfigEdits, movesTo?: string): Promise<void> =>
  // A scene sets the lines' bandwidth, too.
  withSceneSettled(target.network, target.fromNimbo && !!edits.flowctrl, () => save(target, edits, movesTo));
