import { Unanswered } from '#/core/accepted';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { atDevice } from '#/model/onSite/deviceSession';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import {
  type ConfigDevice,
  type ConfigEdits,
  gatewayOf,
  mainDeviceOf,
  readDeviceConfigs,
  writeDeviceConfig,
} from '#/model/settings/deviceConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isRefusal } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { readCurrentSsid, wifiFindAndConnect, wifiSsidLinkCheck } from '#/services/device/phoneWifi';
import type { Ssid } from '#/services/device/wireless';

/** `isMain`: the network's main device, which may be another one than its gateway. */
type Place = { network: NetworkRecord; fromNimbo: boolean; isMain?: boolean };

const otherGateway = ({ network, isMain }: Place) => {
  const gateway = isMain ? undefined : network.gwLayerDevices?.[0];
  return gateway?.serialNumber === network.mainDeviceSn ? undefined : gateway;
};

const at = <T>(place: Place, work: (device: ConfigDevice) => Promise<T>): Promise<T> => {
  const { network, fromNimbo, isMain } = place;
  if (fromNimbo) return work((isMain ? mainDeviceOf : gatewayOf)(network));
  const gateway = otherGateway(place);
  const onSite = (host: Host, sid: Sid) => work({ host, sid });
  return gateway ? atDevice({ network, item: gateway }, onSite) : atMainDevice(network, onSite);
};

type Module = Parameters<typeof readDeviceConfigs>[2][number];

export const readGateway = <M extends Module>(place: Place, modules: M[]) =>
  at(place, (device) => readDeviceConfigs(place.network, place.fromNimbo, modules, device));

/** A gateway whose lines have changed answers nobody for a while. */
export const SETTLING = { every: 3000, time: 60000 };

/** The Wi-Fi of the network that the phone is on. */
export const phonesWifi = async (place: Place): Promise<Ssid | undefined> => {
  const current = await readCurrentSsid();
  if (!current) return undefined;
  try {
    const { wireless } = await readGateway({ ...place, isMain: true }, ['wireless']);
    return wireless.ssidList?.find(({ ssidName }) => ssidName === current);
  } catch {
    // The phone knows the password itself.
    return place.fromNimbo ? undefined : { ssidName: current };
  }
};

/** Joins it again, unless the phone has found the way by itself. */
export const comeBack = async ({ ssidName, password = '' }: Ssid) => {
  if ((await wifiSsidLinkCheck(ssidName)) !== 0) await wifiFindAndConnect(ssidName, password);
};

/**
 * Changes what the gateway is set up by. Succeeds only when the gateway says so; where its answer was lost it is read
 * again, and gets what it does not hold. `movesTo` is its new address in the network: the phone then needs a new one too,
 * and joins its Wi-Fi again.
 */
export const saveGateway = async (place: Place, edits: ConfigEdits, movesTo?: string): Promise<void> => {
  const { network, fromNimbo } = place;
  // On site it may be thrown off by any change.
  const wifi = movesTo || !fromNimbo ? await phonesWifi(place) : undefined;
  const write = () => at(place, (device) => writeDeviceConfig(network, fromNimbo, edits, device));
  const { isUnanswered } = await write();
  const gateway = movesTo ? otherGateway(place) : undefined;
  const addresses = [movesTo, gateway?.localIp];
  if (gateway) gateway.localIp = movesTo;
  const isMoving = !!movesTo && !!wifi;
  if (!isUnanswered && !isMoving) return;

  const again = async () => {
    if (wifi) await comeBack(wifi);
    if (gateway) [gateway.localIp] = addresses;
    try {
      return !(await write()).isUnanswered;
    } catch (error) {
      if (isRefusal(error)) throw error;
      // It may have stayed where it was.
      addresses.reverse();
      return false;
    }
  };
  const isDone = await poll(again, (done) => done, { every: SETTLING.every, until: Date.now() + SETTLING.time });
  if (isDone) return;
  throw isMoving
    ? new Error(I18n.t('createNet.joinAgain', { name: wifi.ssidName, address: movesTo }))
    : new Unanswered();
};
