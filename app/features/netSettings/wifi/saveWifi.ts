import { tell } from '#/components/overlay/tell';
import { inTurn } from '#/core/helpers/inTurn';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { expectPrograms } from '#/model/scene/smart/initSmartScene';
import { getWireless } from '#/model/settings/getWireless';
import { setWireless } from '#/model/settings/setWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isObjectContained } from '#/model/validators';
import { DeviceError, isRefusal, messageOf } from '#/services/device/DeviceError';
import { checkWifiConnect, readCurrentSsid, wifiFindAndConnect, wifiSsidLinkCheck } from '#/services/device/phoneWifi';
import type { Ssid } from '#/services/device/wireless';
import { isAtGuestPlace, sameSsid } from './ssids';

const readOnSite = async (network: NetworkRecord) => {
  try {
    return await atMainDevice(network, () => getWireless(network, false, true));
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
/** Through the cloud the devices hear of it later. */
const LATEST = 90;

const isOff = ({ enable }: Ssid) => enable === 'false';
const isHidden = ({ ishidden }: Ssid) => ishidden === 'true';
const isOnAir = (ssid: Ssid) => !isOff(ssid) && !isHidden(ssid);
const accessOf = (ssid: Ssid) => [ssid.ssidName, ssid.password ?? '', isOff(ssid), isHidden(ssid)].join('\n');

/** Guests often reach the Internet alone, not the devices. */
const nextBest = (ssidList: Ssid[]) => {
  const onAir = ssidList.filter(isOnAir);
  return onAir.find((ssid) => !isAtGuestPlace(ssid)) ?? onAir[0];
};

/** The phone's own Wi-Fi has changed: it joins it again, or another of the network. Fails with what the user must do. */
const follow = async (
  current: string,
  own: Ssid | undefined,
  ssidList: Ssid[],
  advice = 'EditNetInfo.joinYourself',
) => {
  const stays = () => wifiSsidLinkCheck(current);
  const link = await poll(stays, (answer) => answer !== 0, { every: 1000, tries: LAST_MOMENT });
  if (link === undefined && own?.ssidName === current && !isOff(own)) {
    // Large sites take longer.
    void followLater(current, own, ssidList);
    return;
  }
  const target = own && isOnAir(own) ? own : nextBest(ssidList);
  if (!target) throw new Error(I18n.t('EditNetInfo.noneOnAir'));
  const joined = await poll(
    () => wifiFindAndConnect(target.ssidName, target.password ?? ''),
    (answer) => answer !== NOT_FOUND,
    { every: 3000, until: Date.now() + RESTART },
  );
  if (joined !== 0) throw new Error(I18n.t(advice, { name: target.ssidName }));
};

/** Nobody waits for it: the change itself is done. Whoever has gone to another Wi-Fi meanwhile stays there. */
const followLater = async (current: string, own: Ssid | undefined, ssidList: Ssid[]) => {
  const left = await poll(readCurrentSsid, (ssid) => ssid !== current, { every: 1000, tries: LATEST });
  if (left !== '') return;
  await follow(current, own, ssidList, 'EditNetInfo.joinLater').catch(async (error) => {
    if (!(await readCurrentSsid())) tell('common.notice', messageOf(error));
  });
};

/** Whether the devices hold what was wanted, as far as they tell. */
const isHeld = (wanted: Ssid, held: Ssid) =>
  Object.entries(held).every(([name, value]) => !(name in wanted) || isObjectContained(wanted[name], value));

/** What the devices hold now: after such a change they may need a moment to answer. */
const readBack = async (network: NetworkRecord) => {
  const list = await poll(
    () => readWifi(network, false).catch((error) => (isRefusal(error) ? Promise.reject(error) : undefined)),
    (answer) => !!answer,
    { every: 2000, tries: 5 },
  );
  return list ?? readWifi(network, false);
};

/** Changes of a network's Wi-Fis go one after another, so that each begins with what the last one left. */
export const inWifiTurn = <T>({ lnid }: NetworkRecord, work: () => Promise<T>): Promise<T> =>
  inTurn(`wifi ${lnid}`, work);

/**
 * Changes the network's Wi-Fis, beginning with what they are now; what is so already is not written again. The phone may
 * lose its own Wi-Fi by that, and then joins again. On site it looks whether the devices have taken the change.
 */
export const saveWifi = (
  network: NetworkRecord,
  fromNimbo: boolean,
  change: (now: Ssid[]) => Ssid[],
  write = (ssidList: Ssid[]) => setWireless(network, ssidList, fromNimbo),
): Promise<void> =>
  inWifiTurn(network, async () => {
    const before = await readWifi(network, fromNimbo);
    // Sorting them into the groups of a home mends their bands in place.
    const asRead = before.map((ssid) => ({ ...ssid }));
    const after = change(before);
    // The answer to an earlier try may have been lost.
    if (isObjectContained(after, asRead)) return;
    // The guests' Wi-Fi is a programme of the network. Whoever has gone back to its page meanwhile has asked too early.
    const send = () => write(after).finally(() => expectPrograms(network));
    const current = await readCurrentSsid();
    const own = before.find(({ ssidName }) => ssidName === current);
    const next = own && after.find((one) => sameSsid(one, own));
    const isCut = !!own && (!next || accessOf(next) !== accessOf(own));
    if (fromNimbo) {
      // Also where the answer is lost: the devices may hear of it all the same.
      if (isCut) void followLater(current, next, after);
      return send();
    }
    let lost: unknown;
    try {
      await send();
    } catch (error) {
      if (!(error instanceof DeviceError) || isRefusal(error)) throw error;
      // The answer may have gone with the Wi-Fi.
      lost = error;
    }
    if (!isCut && !lost) return;
    if (isCut) await follow(current, next, after);
    const now = await readBack(network);
    const isTaken =
      after.every((ssid) => before.includes(ssid) || now.some((one) => isHeld(ssid, one))) &&
      before.every((ssid) => after.some((one) => sameSsid(one, ssid)) || !now.some((one) => isHeld(ssid, one)));
    if (!isTaken) throw lost && !isCut ? lost : new Error(I18n.t('EditNetInfo.notTaken'));
  });
