import { tell } from '#/components/overlay/tell';
import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { inTurn } from '#/core/helpers/inTurn';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import { markProgramsOutdated } from '#/model/scene/smart/initSmartScene';
import { demandSsids, getWireless } from '#/model/settings/getWireless';
import { setWireless } from '#/model/settings/setWireless';
import { isHidden, isSsidOff, passwordOf } from '#/model/settings/ssidSigns';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isObjectContained } from '#/model/validators';
import { errorMessage, isRefusal } from '#/services/device/DeviceError';
import { checkWifiConnect, joinChangedWifi, readCurrentSsid, waitForWifiEnd } from '#/services/device/phoneWifi';
import type { Ssid } from '#/services/device/wireless';
import { hasGuestNumber, sameSsid } from './ssids';

/** Some devices keep "1, 2" for both bands. */
const withPlainBands = (ssidList: Ssid[]): Ssid[] =>
  ssidList.map(
    (ssid): Ssid =>
      ssid.relatedRadio?.includes(' ') ? { ...ssid, relatedRadio: ssid.relatedRadio.replaceAll(' ', '') } : ssid,
  );

/** Reads the Wi-Fis from the main device. If the phone isn't on the network's Wi-Fi, the error says so. */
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

const REJOIN_TIMEOUT_MS = 60000;
/** Through the cloud, the devices get the change later. */
const CLOUD_SWITCH_OFF_SECONDS = 90;

const isOnAir = (ssid: Ssid) => !isSsidOff(ssid) && !isHidden(ssid);
/** Everything that a phone needs to find and join a Wi-Fi. */
const accessOf = (ssid: Ssid) => [ssid.ssidName, passwordOf(ssid), isSsidOff(ssid), isHidden(ssid)].join('\n');

/** From a guest Wi-Fi, the phone often can't reach the devices. */
const nextBest = (ssidList: Ssid[]) => {
  const ssidsOnAir = ssidList.filter(isOnAir);
  return ssidsOnAir.find((ssid) => !hasGuestNumber(ssid)) ?? ssidsOnAir[0];
};

/**
 * After a change that cuts the phone off from its Wi-Fi, joins that Wi-Fi again, or another one of the network if the
 * change has deleted, hidden or switched off the Wi-Fi. If that fails, throws the text with the key `advice`.
 *
 * If there still is a Wi-Fi of the old name, the changed one or one on the other band, the phone may stay on it. After 10
 * seconds, this function then returns, and joins again later in the background.
 *
 * `oldName`: the name before the change. `changedSsid`: the Wi-Fi after the change, or undefined if it was deleted.
 * `ssidList`: all Wi-Fis after the change.
 */
const rejoin = async (
  oldName: string,
  changedSsid: Ssid | undefined,
  ssidList: Ssid[],
  advice = 'EditNetInfo.joinYourself',
) => {
  const isNameInUse = ssidList.some((ssid) => ssid.ssidName === oldName && !isSsidOff(ssid));
  const hasLeft = await waitForWifiEnd(oldName);
  if (!hasLeft && isNameInUse) {
    // In large networks, it takes longer until the old Wi-Fi is off. Or the phone has changed over to the other band.
    void rejoinLater(oldName, changedSsid, ssidList);
    return;
  }
  const nextSsid = changedSsid && isOnAir(changedSsid) ? changedSsid : nextBest(ssidList);
  if (!nextSsid) throw new Error(I18n.t('EditNetInfo.noneOnAir'));
  const until = Date.now() + REJOIN_TIMEOUT_MS;
  const hasJoined = (await joinChangedWifi(nextSsid.ssidName, passwordOf(nextSsid), oldName, { until })) === 0;
  if (!hasJoined) throw new Error(I18n.t(advice, { name: nextSsid.ssidName }));
};

/**
 * Waits until the phone has lost its Wi-Fi, and joins again. Runs in the background: the change itself is done. A phone
 * that has joined another Wi-Fi meanwhile stays there.
 */
const rejoinLater = async (oldName: string, changedSsid: Ssid | undefined, ssidList: Ssid[]) => {
  const nextName = await poll(readCurrentSsid, (name) => name !== oldName, {
    every: 1000,
    tries: CLOUD_SWITCH_OFF_SECONDS,
  });
  const isOnNoWifi = nextName === '';
  if (!isOnNoWifi) return;
  await rejoin(oldName, changedSsid, ssidList, 'EditNetInfo.joinLater').catch(async (error) => {
    if (!(await readCurrentSsid())) tell('common.notice', errorMessage(error));
  });
};

const hasValue = (value: unknown) => value !== undefined && value !== null && value !== '';

/** Whether a stored SSID has the wanted values, as far as they can be read. */
const isStoredAs = (storedSsid: Ssid, wantedSsid: Ssid) =>
  Object.entries(storedSsid).every(
    ([name, value]) =>
      !(name in wantedSsid) || !hasValue(value) || isObjectContained(wantedSsid[name as keyof Ssid], value),
  );

const areAllStored = (wantedSsids: Ssid[], storedSsids: Ssid[]) =>
  wantedSsids.length === storedSsids.length &&
  wantedSsids.every((wantedSsid) => storedSsids.some((storedSsid) => isStoredAs(storedSsid, wantedSsid)));

/** Runs one change of a network's Wi-Fis at a time, so that each starts from the result of the last. */
export const inWifiTurn = <T>({ lnid }: NetworkRecord, work: () => Promise<T>): Promise<T> =>
  inTurn(`wifi ${lnid}`, work);

/** Sends the whole list. `before`: the list before the change. */
type Write = (ssidList: Ssid[], before: Ssid[]) => Promise<unknown>;

/**
 * Sends the list of Wi-Fis to the devices. If that cuts off the phone, joins the changed Wi-Fi or another one of the
 * network; through the cloud, doesn't wait for that. Throws `Unanswered` if no answer came, even if the phone has
 * joined again. `before` and `after`: the list before and after the change.
 */
const writeAndRejoin = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  send: Write,
  after: Ssid[],
  before: Ssid[],
) => {
  const phoneSsidName = await readCurrentSsid();
  const phoneSsid = before.find(({ ssidName }) => ssidName === phoneSsidName);
  const changedSsid = phoneSsid && after.find((ssid) => sameSsid(ssid, phoneSsid));
  const cutsOffPhone = !!phoneSsid && (!changedSsid || accessOf(changedSsid) !== accessOf(phoneSsid));

  const work = () => send(after, before);
  const sending = ensureSuccess(fromNimbo ? work() : atMainDevice(network, work))
    // The network's page shows whether guests have a Wi-Fi, so it has to read that again.
    .finally(() => markProgramsOutdated(network));
  if (fromNimbo) {
    // The devices may get the change even if the answer is lost.
    if (cutsOffPhone) void rejoinLater(phoneSsidName, changedSsid, after);
    return sending;
  }
  if (!cutsOffPhone) return sending;

  let lostAnswer: Unanswered | undefined;
  try {
    await sending;
  } catch (error) {
    // The answer may have been lost with the Wi-Fi.
    if (!(error instanceof Unanswered)) throw error;
    lostAnswer = error;
  }
  await rejoin(phoneSsidName, changedSsid, after).catch(async (error) => {
    // Without an answer, the devices may not have the change. The phone then stays on its Wi-Fi, which is no error.
    const isStillJoined = (await readCurrentSsid()) === phoneSsidName;
    if (!lostAnswer || !isStillJoined) throw error;
  });
  // The caller then checks whether the devices have the change.
  if (lostAnswer) throw lostAnswer;
};

/** Returns the list with a change. */
type Edit = (currentSsids: Ssid[]) => Ssid[];

/**
 * Applies `edit` to the network's current Wi-Fis and sends the result with `send`. Runs one change at a time. On site,
 * throws if the devices don't have the new list afterwards.
 */
const changeInTurn = (network: NetworkRecord, fromNimbo: boolean, edit: Edit, send: Write): Promise<void> =>
  inWifiTurn(network, async () => {
    let before: Ssid[] = [];
    let isSent = false;
    const editAndRemember = (currentSsids: Ssid[]) => {
      before = currentSsids;
      // Copies, because `formatHomeWifiConfig` corrects the bands in place.
      return edit(currentSsids.map((ssid) => ({ ...ssid })));
    };
    const wifis: DocumentAccess<Ssid[]> = {
      read: async () => (fromNimbo ? withPlainBands(await demandSsids(network)) : readOnSite(network)),
      write: async (nextSsids) => {
        await writeAndRejoin(network, fromNimbo, send, nextSsids, before);
        isSent = true;
      },
      // Some devices don't store or return every field that they accept.
      isSame: (nextSsids, currentSsids) =>
        isObjectContained(nextSsids, currentSsids) || (isSent && areAllStored(nextSsids, currentSsids)),
    };
    /** Whether the devices have the change. */
    const isDone = () => isChanged(wifis, editAndRemember);
    await makeChange(() => readModifyWrite(wifis, editAndRemember), isDone);
    if (!fromNimbo && isSent && !(await isDone().catch(() => true))) throw new Error(I18n.t('EditNetInfo.notTaken'));
  });

/**
 * Changes the present list of Wi-Fis. Writes nothing if the change is there already, and keeps what other users change
 * at the same time. If the phone loses its Wi-Fi by that, it joins again.
 */
export const changeWifis = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  edit: Edit,
  send: Write = (ssidList, before) => setWireless(network, ssidList, fromNimbo, undefined, undefined, before),
): Promise<void> => {
  if (fromNimbo) await demandWriting(network);
  await withSceneSettled(network, fromNimbo, () => changeInTurn(network, fromNimbo, edit, send));
};
