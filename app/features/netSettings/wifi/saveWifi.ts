import { atMainDevice } from '#/components/network/mainDeviceSession';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { getWireless } from '#/model/settings/getWireless';
import { setWireless } from '#/model/settings/setWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { DeviceError, isRefusal } from '#/services/device/DeviceError';
import { checkWifiConnect, readCurrentSsid, wifiFindAndConnect, wifiSsidLinkCheck } from '#/services/device/phoneWifi';
import type { Ssid } from '#/services/device/wireless';
import { sameSsid } from './ssids';

const readOnSite = async (network: NetworkRecord) => {
  try {
    return await atMainDevice(network, () => getWireless(network, false));
  } catch (error) {
    const { ssidList, mainSsid } = network;
    const { success, msg } = await checkWifiConnect(ssidList, mainSsid);
    throw success || !mainSsid || isRefusal(error) ? error : new Error(msg);
  }
};

export const readWifi = (network: NetworkRecord, fromNimbo: boolean): Promise<Ssid[]> =>
  fromNimbo ? getWireless(network, true, true) : readOnSite(network);

const NOT_FOUND = 1;
/** The devices send out the old Wi-Fi a moment longer, then none, then the new one. */
const LAST_MOMENT = 10;
const RESTART = 60000;

const isOnAir = ({ enable, ishidden }: Ssid) => enable !== 'false' && ishidden !== 'true';
const accessOf = ({ ssidName, password = '', enable = 'true' }: Ssid) => [ssidName, password, enable].join('\n');

/** The phone's own Wi-Fi has changed: it joins it again, or another of the network. Fails with what the user must do. */
const follow = async (current: string, own: Ssid | undefined, ssidList: Ssid[]) => {
  const target = own && isOnAir(own) ? own : ssidList.find(isOnAir);
  if (!target) throw new Error(I18n.t('EditNetInfo.noneOnAir'));
  const stays = () => wifiSsidLinkCheck(current);
  await poll(stays, (link) => link !== 0, { every: 1000, tries: LAST_MOMENT });
  const joined = await poll(
    () => wifiFindAndConnect(target.ssidName, target.password ?? ''),
    (answer) => answer !== NOT_FOUND,
    { every: 3000, until: Date.now() + RESTART },
  );
  if (joined !== 0) throw new Error(I18n.t('EditNetInfo.joinYourself', { name: target.ssidName }));
};

/**
 * Changes the network's Wi-Fis, beginning with what they are now. On site the phone may lose its own by that: it joins
 * again, and looks whether the devices have taken the change.
 */
export const saveWifi = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  change: (now: Ssid[]) => Ssid[],
  write = (ssidList: Ssid[]) => setWireless(network, ssidList, fromNimbo),
): Promise<void> => {
  const before = await readWifi(network, fromNimbo);
  const after = change(before);
  if (fromNimbo) return write(after);
  const current = await readCurrentSsid();
  const own = before.find(({ ssidName }) => ssidName === current);
  const next = own && after.find((one) => sameSsid(one, own));
  const isCut = !!own && (!next || accessOf(next) !== accessOf(own));
  try {
    await write(after);
  } catch (error) {
    const isLost = error instanceof DeviceError && !isRefusal(error);
    // The answer may have gone with the Wi-Fi.
    if (!isCut || !isLost) throw error;
  }
  if (!isCut) return;
  await follow(current, next, after);
  const now = (await readWifi(network, false)).map(accessOf);
  const isTaken = after.filter((ssid) => !before.includes(ssid)).every((ssid) => now.includes(accessOf(ssid)));
  if (!isTaken || (!next && now.includes(accessOf(own)))) throw new Error(I18n.t('EditNetInfo.notTaken'));
};
