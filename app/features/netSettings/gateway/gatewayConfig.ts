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

/** The addresses that devices were told to take, by serial number. */
const sentAddresses = new Map<string, Set<string>>();

/**
 * Returns the addresses at which a device may answer that is told to move to `movesTo`, and remembers that one: an
 * earlier press without an answer may have moved the device.
 */
export const notePossibleAddresses = (
  { serialNumber, localIp }: DeviceRecord,
  movesTo: string,
): (string | undefined)[] => {
  const addresses = new Set([movesTo, ...(sentAddresses.get(serialNumber) ?? [])]);
  sentAddresses.set(serialNumber, addresses);
  return [...new Set([localIp, ...addresses])];
};

/** Sets where the gateway is asked. Finds its record anew each time, because reading the network's page replaces it. */
const setAddress = (target: GatewayTarget, localIp?: string) => {
  const gateway = separateGatewayOf(target);
  if (gateway) gateway.localIp = localIp;
};

/** Returns the address at which the gateway answers now or, if it doesn't, the one in its record. */
const findGateway = async (target: GatewayTarget, gateway: DeviceRecord, movesTo: string) => {
  const { localIp } = gateway;
  for (const address of notePossibleAddresses(gateway, movesTo)) {
    setAddress(target, address);
    if (await readGatewaySettings(target, ['network']).catch(() => undefined)) return address;
  }
  setAddress(target, localIp);
  return localIp;
};

type Save = {
  target: GatewayTarget;
  /** Sends the changes that are missing. Returns whether an answer came. */
  write: () => Promise<boolean>;
  /** The phone's Wi-Fi, if it may lose it. */
  wifi?: Ssid;
  /** The gateway's new address in the network, if it gets one. */
  movesTo?: string;
  /** The gateway isn't the main device, so it is asked at an address of its own. */
  hasOwnAddress: boolean;
  oldAddress?: string;
};

/**
 * Calls `write` every few seconds until the gateway answers, and returns true; or false if it doesn't within a minute.
 * A gateway that moves to the address `movesTo` has to answer there. If it isn't the network's main device
 * (`hasOwnAddress`), it is tried at its new and its old address in turn. `isFirstAnswered`: whether the write before
 * this call got an answer.
 */
const writeUntilAnswered = async (save: Save, isFirstAnswered: boolean): Promise<boolean> => {
  const { target, write, wifi, movesTo, hasOwnAddress, oldAddress } = save;
  const isMoving = !!movesTo && !!wifi;
  let isAnswered = isFirstAnswered;
  let triedAddress = movesTo;
  /** Joins the Wi-Fi again and writes once more. Returns whether the gateway has answered where it is to stay. */
  const writeAgain = async () => {
    if (wifi) await rejoinWifi(wifi);
    if (hasOwnAddress) setAddress(target, triedAddress);
    const isAtFinalAddress = triedAddress === movesTo;
    const wasLastAnswered = isAnswered;
    try {
      isAnswered = await write();
      triedAddress = movesTo;
    } catch (error) {
      if (isRefusal(error)) throw error;
      // The gateway may be at its other address.
      if (hasOwnAddress) triedAddress = isAtFinalAddress ? oldAddress : movesTo;
      return false;
    }
    // The first answer may be to the write that moves the gateway, which throws the phone off its Wi-Fi. The second
    // one shows that the phone is back.
    const isPhoneBack = !isMoving || wasLastAnswered;
    return isAnswered && isAtFinalAddress && isPhoneBack;
  };
  const until = Date.now() + RECONNECT_MS.time;
  return !!(await poll(writeAgain, (isDone) => isDone, { every: RECONNECT_MS.every, until }));
};

/**
 * Changes the gateway's settings. If no answer comes, or the gateway moves to the address `movesTo`, the phone joins
 * its Wi-Fi again and writes what is missing. Throws if the gateway still doesn't answer.
 */
const save = async (target: GatewayTarget, edits: ConfigEdits, movesTo?: string): Promise<void> => {
  const { network, fromNimbo } = target;
  // On site, any change may throw the phone off its Wi-Fi.
  const wifi = movesTo || !fromNimbo ? await readPhoneWifi(target) : undefined;
  const gateway = movesTo ? separateGatewayOf(target) : undefined;
  // An earlier try without an answer may have moved the gateway already, so it is looked for.
  const oldAddress = movesTo && gateway && !fromNimbo ? await findGateway(target, gateway, movesTo) : gateway?.localIp;
  const write = async () => {
    const result = await atConfigDevice(target, (device) => writeDeviceConfig(network, fromNimbo, edits, device));
    return !result.isUnanswered;
  };

  const isAnswered = await write();
  if (gateway) {
    movePassword(network, oldAddress, movesTo);
    setAddress(target, movesTo);
  }
  const isMoving = !!movesTo && !!wifi;
  if (isAnswered && !isMoving) return;

  const isSaved = await writeUntilAnswered(
    { target, write, wifi, movesTo, hasOwnAddress: !!gateway, oldAddress },
    isAnswered,
  );
  if (isSaved) return;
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
