import { tell } from '#/components/overlay/tell';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { endFilter, removeFormerFilters, takeFilterAlong } from '#/model/clients/staFilter';
import { hasCloudSettings } from '#/model/devices/getMasterInfo';
import { GUEST_WLAN_ID } from '#/model/scene/config/initNewItem';
import { hasGuestPages } from '#/model/settings/guestPage';
import { takePosterAndPageAlong } from '#/model/settings/posterAndPage';
import { setWireless } from '#/model/settings/setWireless';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cloudAnswerCount } from '#/services/cloud/transport';
import type { Ssid } from '#/services/device/wireless';
import { changeWifis, readWifi } from './changeWifis';
import { changesOf, type SsidForm } from './ssidForm';
import {
  checkHomeSsidList,
  findSsidOfForm,
  freeNumbersOf,
  hasGuestNumber,
  isForGuests,
  isHomeRouter,
  isOnlyForGuests,
  isReplaced,
  mayDelete,
  withChanges,
} from './ssids';
import {
  isSettled,
  lastSsidOf,
  recordBeforeWrite,
  settledSsidOf,
  updateDependents,
  vlanOf,
  type WifiFormState,
} from './wifiFormState';

/** Lives as long as a form. */
export type SsidDraft = WifiFormState & {
  before?: SsidForm;
  /** What the form has sent. It may not have arrived. */
  earlierTries: Partial<Ssid>[];
  isDeleted?: boolean;
};

/**
 * Throws if the Wi-Fi without a number in `nextSsids`, which is new or gets another number, breaks the rules for
 * guests: the last free number may be kept for a Wi-Fi for guests, and a network needs a Wi-Fi that isn't for guests.
 */
const demandGuestRules = (network: NetworkRecord, ssidList: Ssid[], nextSsids: Ssid[]) => {
  const newSsid = nextSsids.find(({ wlanId }) => wlanId === undefined);
  if (!newSsid) return;
  const isAdded = nextSsids.length > ssidList.length;
  const hasGuests = newSsid.isGuest === 'true';
  if (isAdded && !hasGuests && isOnlyForGuests(network, ssidList)) throw new Error(I18n.t('wifi.onlyGuestsLeft'));
  if (!isAdded && hasGuests && !mayDelete(network, nextSsids, newSsid)) {
    throw new Error(I18n.t('netInfo.deleteAllNetTip'));
  }
};

/**
 * Returns the network's list of Wi-Fis with the form's `changes`. On a home router, a Wi-Fi for both bands replaces
 * those for 2.4 GHz and 5 GHz, which are left out. Throws the text to show if the network can't take the list.
 */
export const withForm = (
  network: NetworkRecord,
  ssidList: Ssid[],
  { ssid, earlierTries }: SsidDraft,
  { ssidName, relatedRadio }: SsidForm,
  changes: Partial<Ssid>,
): Ssid[] => {
  const nextSsids = withChanges(ssidList, ssid, changes, earlierTries);
  demandGuestRules(network, ssidList, nextSsids);
  const mayReplaceOthers = !ssid || 'relatedRadio' in changes || 'isGuest' in changes;
  if (!mayReplaceOthers || !isHomeRouter(network)) return nextSsids;

  // This also leaves out Wi-Fis whose band another one serves. That must not be the form's own.
  const remainingSsids = checkHomeSsidList(nextSsids);
  const hasSsidOfForm = remainingSsids.some(
    (otherSsid) => otherSsid.ssidName === ssidName && (otherSsid.relatedRadio ?? '') === relatedRadio,
  );
  if (!hasSsidOfForm) throw new Error(I18n.t('EditNetInfo.hasTheSameRadio'));
  return remainingSsids;
};

/** What `setWireless` calls every change of a single SSID. `recordOf` says what is really done. */
const SINGLE_CHANGE = 'add';

const recordOf = (operation: 'add' | 'edit' | 'delete', ssid?: Ssid) => ({
  operation,
  wlanId: ssid?.wlanId,
  ssidId: ssid?.id,
});

/**
 * Runs `update`, the part of a Wi-Fi's change that needs the cloud. If that fails, throws, so that the user saves
 * again. On site, the Wi-Fi counts as saved all the same if another try would fail, too, or if it isn't even known
 * whether the cloud's settings apply here. Then only shows `notice`, if there is one: what may no longer fit the Wi-Fi.
 */
const updateThroughCloud = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  update: () => Promise<void>,
  notice: string,
) => {
  const countBefore = cloudAnswerCount;
  let isUpdateNeeded = false;
  try {
    if (!(await hasCloudSettings(network, fromNimbo))) return;
    isUpdateNeeded = true;
    await update();
  } catch (error) {
    // Without Internet, or without the right to change the project, each further try would fail, too.
    const hasInternet = fromNimbo || cloudAnswerCount > countBefore;
    if (isUpdateNeeded && hasInternet && mayWrite(network) !== false) throw error;
    if (notice) tell('common.notice', notice);
    else console.log('what held for the Wi-Fi stays as it was:', reasonOf(error));
  }
};

/** Gives the SSID's poster, and the page that its guests see, its saved name and number. */
const updatePosterAndPage = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  { ssidName, relatedRadio, isGuest }: SsidForm,
  ssid?: Ssid,
) => {
  const savedSsid = (await readWifi(network, fromNimbo)).find(
    (otherSsid) => otherSsid.ssidName === ssidName && otherSsid.relatedRadio === relatedRadio,
  );
  const wlanId = Number(savedSsid?.wlanId);
  if (!wlanId) return;
  await takePosterAndPageAlong(network, { wlanId, ssidName }, !ssid && !isGuest, Number(ssid?.wlanId) || wlanId);
};

/**
 * Returns what the user has to know if the cloud can't update the limits and guest rules of the SSID; empty if they
 * still fit.
 */
const noticeWithoutCloud = (network: NetworkRecord, draft: SsidDraft, currentSsid: Ssid): string => {
  const earlierSsids = [settledSsidOf(draft), lastSsidOf(draft)];
  const isMoved = earlierSsids.some((ssid) => ssid && vlanOf(ssid) !== vlanOf(currentSsid));
  if (!isForGuests(network, currentSsid)) return isMoved ? I18n.t('EditNetInfo.limitUnseen') : '';
  const hadGuests = earlierSsids.every((ssid) => ssid && isForGuests(network, ssid));
  return isMoved || !hadGuests ? I18n.t('EditNetInfo.guestsUnseen') : '';
};

/**
 * Updates what depends on a Wi-Fi that was just saved: speed limits, routes, rules for guests, its poster and the page
 * that its guests see. All this needs the cloud: if it doesn't answer on site, the user reads what may no longer fit.
 * `draft`: notes what the form has already done.
 */
const updateAfterSave = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  draft: SsidDraft,
  form: SsidForm,
  changes: Partial<Ssid>,
) => {
  const { ssid } = draft;
  const hasGuests = (otherSsid: Ssid) => isForGuests(network, otherSsid);
  const currentSsid: Ssid = {
    ...lastSsidOf(draft),
    ...changes,
    ssidName: form.ssidName,
    wlanId: form.isGuest ? GUEST_WLAN_ID : ssid?.wlanId,
  };
  // Skip needless requests on site: a new password may have cut off the phone.
  if (!fromNimbo && isSettled(draft, hasGuests, currentSsid)) return;

  const needsPosterAndPage = !ssid || 'isGuest' in changes || ('ssidName' in changes && hasGuestPages(network));
  const update = async () => {
    await updateDependents(network, draft, hasGuests, currentSsid);
    if (!needsPosterAndPage) return;
    draft.isHalfway = true;
    await updatePosterAndPage(network, fromNimbo, form, ssid);
    draft.isHalfway = false;
  };
  await updateThroughCloud(network, fromNimbo, update, noticeWithoutCloud(network, draft, currentSsid));
};

/**
 * Saves the form for a new or an edited Wi-Fi: sends what the user has changed, then updates what depends on the Wi-Fi,
 * such as speed limits and its poster. `draft`: notes what has been sent and updated. After a failure, the next call
 * with the same `draft` continues there.
 */
export const saveSsid = async (network: NetworkRecord, fromNimbo: boolean, draft: SsidDraft, form: SsidForm) => {
  const { ssid, before, earlierTries } = draft;
  const changes = changesOf(form, before, fromNimbo, earlierTries);

  const write = async (nextSsids: Ssid[], currentSsids: Ssid[]) => {
    const currentSsid = findSsidOfForm(currentSsids, ssid, [changes, ...earlierTries]);
    if (currentSsid) {
      // The client filter belongs to the Wi-Fi's number, and a Wi-Fi for guests gets another number.
      const becomesGuest = form.isGuest && !hasGuestNumber(currentSsid);
      if (becomesGuest) await takeFilterAlong(network, fromNimbo, currentSsid.wlanId, GUEST_WLAN_ID);
      await recordBeforeWrite(network, fromNimbo, draft, currentSsid, changes);
    } else {
      // A new Wi-Fi may get the number of a deleted one, and must not get its client filter.
      await removeFormerFilters(network, fromNimbo, freeNumbersOf(network, currentSsids));
    }
    earlierTries.push(changes);
    const record = recordOf(ssid ? 'edit' : 'add', ssid);
    return setWireless(network, nextSsids, fromNimbo, SINGLE_CHANGE, record, currentSsids);
  };
  await changeWifis(network, fromNimbo, (ssidList) => withForm(network, ssidList, draft, form, changes), write);
  await updateAfterSave(network, fromNimbo, draft, form, changes);
};

/**
 * Deletes a Wi-Fi and what depends on it, such as its client filter and speed limits. After a failure, the next call
 * with the same `draft` continues where this one stopped.
 */
export const deleteSsid = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  removedSsid: Ssid,
  draft: SsidDraft = { ssid: removedSsid, earlierTries: [] },
) => {
  const { ssidName } = removedSsid;
  const findCurrent = (ssidList: Ssid[]) => findSsidOfForm(ssidList, removedSsid, draft.earlierTries);

  /** Another Wi-Fi has its number by now, and with it the client filter. */
  let isNumberTaken = false;
  const withoutSsid = (ssidList: Ssid[]) => {
    const currentSsid = findCurrent(ssidList);
    isNumberTaken = !currentSsid && isReplaced(ssidList, removedSsid);
    if (isNumberTaken && !draft.isDeleted) {
      throw new Error(I18n.t('NetSceneSmart.changedMeanwhile', { name: ssidName }));
    }
    // An earlier try may have deleted it without an answer.
    if (!currentSsid) return ssidList;
    if (!mayDelete(network, ssidList, currentSsid)) throw new Error(I18n.t('netInfo.deleteAllNetTip'));
    return ssidList.filter((ssid) => ssid !== currentSsid);
  };
  const write = async (nextSsids: Ssid[], currentSsids: Ssid[]) => {
    const currentSsid = findCurrent(currentSsids) ?? removedSsid;
    await recordBeforeWrite(network, fromNimbo, draft, currentSsid);
    await setWireless(network, nextSsids, fromNimbo, SINGLE_CHANGE, recordOf('delete', currentSsid), currentSsids);
    draft.isDeleted = true;
    draft.isHalfway = true;
  };
  await changeWifis(network, fromNimbo, withoutSsid, write);

  // The filter belongs to the number: the next Wi-Fi that gets it would have the filter, too.
  if (!isNumberTaken) {
    await endFilter(network, fromNimbo, lastSsidOf(draft)?.wlanId).catch((error) => {
      throw new Error(sentences(I18n.t('EditNetInfo.filterStays', { name: ssidName }), reasonOf(error)));
    });
  }
  const update = () => updateDependents(network, draft, (ssid) => isForGuests(network, ssid));
  const earlierVlans = [settledSsidOf(draft) ?? removedSsid, lastSsidOf(draft) ?? removedSsid].map(vlanOf);
  // VLAN 1 keeps its settings: the devices themselves are in it.
  const vlan = earlierVlans.find((earlierVlan) => earlierVlan !== '1');
  await updateThroughCloud(network, fromNimbo, update, vlan ? I18n.t('EditNetInfo.leftUnseen', { vlan }) : '');
};
