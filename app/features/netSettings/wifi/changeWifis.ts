import { tell } from '#/components/overlay/tell';
import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { inTurn } from '#/core/helpers/inTurn';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import { expectPrograms } from '#/model/scene/smart/initSmartScene';
import { demandSsids, getWireless } from '#/model/settings/getWireless';
import { setWireless } from '#/model/settings/setWireless';
import { isHidden, isSsidOff, passwordOf } from '#/model/settings/ssidSigns';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isObjectContained } from '#/model/validators';
import { errorMessage, isRefusal } from '#/services/device/DeviceError';
import { checkWifiConnect, joinChangedWifi, readCurrentSsid, wifiSsidLinkCheck } from '#/services/device/phoneWifi';
import type { Ssid } from '#/services/device/wireless';
import { isAtGuestPlace, sameSsid } from './ssids';

/** Some devices keep "1, 2" for both bands. */
const withPlainBands = (ssidList: Ssid[]): Ssid[] =>
  ssidList.map((ssid) =>
    ssid.relatedRadio?.includes(' ') ? { ...ssid, relatedRadio: ssid.relatedRadio.replaceAll(' ', '') } : ssid,
  );

const readOnSite = async (network: NetworkRecord) => {
  try {
    return withPlainBands(await atMainDevice(network, () => getWireless(network, false, true)));
  } catch (error) {
    const { ssidList, mainSsid } = network;
    const { success, msg } = await checkWifiConnect(ssidList, mainSsid);
    throw success || !mainSsid || isRefusal(error) ? error : new Error(msg);
  }
};

export const readWifi = async (network: NetworkRecord, fromNimbo: boolean): Promise<Ssid[]> =>
  fromNimbo ? withPlainBands(await getWireless(network, true, true)) : readOnSite(network);

// After a change, the devices send out the old Wi-Fi a moment longer, then none, then the new one.
const SWITCH_OFF_SECONDS = 10;
const REJOIN_TIMEOUT_MS = 60000;
/** Through the cloud, the devices get the change later. */
const CLOUD_SWITCH_OFF_SECONDS = 90;

const isOnAir = (ssid: Ssid) => !isSsidOff(ssid) && !isHidden(ssid);
const accessOf = (ssid: Ssid) => [ssid.ssidName, passwordOf(ssid), isSsidOff(ssid), isHidden(ssid)].join('\n');

/** From a guest Wi-Fi, the phone often can't reach the devices. */
const nextBest = (ssidList: Ssid[]) => {
  const onAir = ssidList.filter(isOnAir);
  return onAir.find((ssid) => !isAtGuestPlace(ssid)) ?? onAir[0];
};

/** Joins the phone's changed Wi-Fi again, or another of the network. Throws a text that says what to do. */
const rejoin = async (
  current: string,
  joinedSsid: Ssid | undefined,
  ssidList: Ssid[],
  advice = 'EditNetInfo.joinYourself',
) => {
  const stays = () => wifiSsidLinkCheck(current);
  const link = await poll(stays, (answer) => answer !== 0, { every: 1000, tries: SWITCH_OFF_SECONDS });
  if (link === undefined && joinedSsid?.ssidName === current && !isSsidOff(joinedSsid)) {
    // Large sites take longer to switch it off.
    void rejoinLater(current, joinedSsid, ssidList);
    return;
  }
  const target = joinedSsid && isOnAir(joinedSsid) ? joinedSsid : nextBest(ssidList);
  if (!target) throw new Error(I18n.t('EditNetInfo.noneOnAir'));
  const until = Date.now() + REJOIN_TIMEOUT_MS;
  const joined = await joinChangedWifi(target.ssidName, passwordOf(target), current, { until });
  if (joined !== 0) throw new Error(I18n.t(advice, { name: target.ssidName }));
};

/** Runs in the background: the change itself is done. A phone that has joined another Wi-Fi meanwhile stays there. */
const rejoinLater = async (current: string, joinedSsid: Ssid | undefined, ssidList: Ssid[]) => {
  const left = await poll(readCurrentSsid, (ssid) => ssid !== current, {
    every: 1000,
    tries: CLOUD_SWITCH_OFF_SECONDS,
  });
  if (left !== '') return;
  await rejoin(current, joinedSsid, ssidList, 'EditNetInfo.joinLater').catch(async (error) => {
    if (!(await readCurrentSsid())) tell('common.notice', errorMessage(error));
  });
};

const isTold = (value: unknown) => value !== undefined && value !== null && value !== '';

/** Whether an SSID has the wanted values, as far as they can be read. */
const isHeld = (wantedSsid: Ssid, storedSsid: Ssid) =>
  Object.entries(storedSsid).every(
    ([name, value]) =>
      !(name in wantedSsid) || !isTold(value) || isObjectContained(wantedSsid[name as keyof Ssid], value),
  );

const areHeld = (wantedSsids: Ssid[], storedSsid: Ssid[]) =>
  wantedSsids.length === storedSsid.length &&
  wantedSsids.every((ssid) => storedSsid.some((otherSsid) => isHeld(ssid, otherSsid)));

/** Runs one change of a network's Wi-Fis at a time, so that each starts from the result of the last. */
export const inWifiTurn = <T>({ lnid }: NetworkRecord, work: () => Promise<T>): Promise<T> =>
  inTurn(`wifi ${lnid}`, work);

/** Sends the whole list. `before`: the list before the change. */
type Write = (ssidList: Ssid[], before: Ssid[]) => Promise<unknown>;

/** Sends the list. If that cuts off the phone, joins the changed Wi-Fi or another of the network. */
const writeAndRejoin = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  send: Write,
  after: Ssid[],
  before: Ssid[],
) => {
  const current = await readCurrentSsid();
  const joinedSsid = before.find(({ ssidName }) => ssidName === current);
  const nextSsid = joinedSsid && after.find((ssid) => sameSsid(ssid, joinedSsid));
  const isCut = !!joinedSsid && (!nextSsid || accessOf(nextSsid) !== accessOf(joinedSsid));
  // The devices may get the change even if the answer is lost.
  if (isCut && fromNimbo) void rejoinLater(current, nextSsid, after);
  // Guest Wi-Fi is a programme. A page that has read the programmes before the answer reads them again.
  const work = () => send(after, before);
  const sending = ensureSuccess(fromNimbo ? work() : atMainDevice(network, work)).finally(() =>
    expectPrograms(network),
  );
  if (!isCut || fromNimbo) return sending;
  // The answer may have been lost with the Wi-Fi.
  const lost = await sending.then(
    () => undefined,
    (error) => (error instanceof Unanswered ? error : Promise.reject(error)),
  );
  await rejoin(current, nextSsid, after).catch(async (error) => {
    const isAsBefore = (await readCurrentSsid()) === current;
    if (!lost || !isAsBefore) throw error;
  });
  if (lost) throw lost;
};

type Change = (currentSsids: Ssid[]) => Ssid[];

const change = (network: NetworkRecord, fromNimbo: boolean, edited: Change, send: Write): Promise<void> =>
  inWifiTurn(network, async () => {
    let before: Ssid[] = [];
    let isSent = false;
    const edit = (currentSsids: Ssid[]) => {
      before = currentSsids;
      // Copies, because `formatHomeWifiConfig` corrects the bands in place.
      return edited(currentSsids.map((ssid) => ({ ...ssid })));
    };
    const wifis: DocumentAccess<Ssid[]> = {
      read: async () => (fromNimbo ? withPlainBands(await demandSsids(network)) : readOnSite(network)),
      write: async (nextSsids) => {
        await writeAndRejoin(network, fromNimbo, send, nextSsids, before);
        isSent = true;
      },
      // Some devices don't store or return every field that they accept.
      isSame: (nextSsids, currentSsids) =>
        isObjectContained(nextSsids, currentSsids) || (isSent && areHeld(nextSsids, currentSsids)),
    };
    const isDone = () => isChanged(wifis, edit);
    await makeChange(() => readModifyWrite(wifis, edit), isDone);
    if (!fromNimbo && isSent && !(await isDone().catch(() => true))) throw new Error(I18n.t('EditNetInfo.notTaken'));
  });

/**
 * Changes the present list of Wi-Fis. Writes nothing if the change is there already, and keeps what other users change at the
 * same time. If the phone loses its Wi-Fi by that, it joins again.
 */
export const changeWifis = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  edited: Change,
  send: Write = (ssidList, before) => setWireless(network, ssidList, fromNimbo, undefined, undefined, before),
): Promise<void> => {
  if (fromNimbo) await demandWriting(network);
  await withSceneSettled(network, fromNimbo, () => change(network, fromNimbo, edited, send));
};
