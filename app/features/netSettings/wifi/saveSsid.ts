import { tell } from '#/components/overlay/tell';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { endFilter, endFormerFilters, takeFilterAlong } from '#/model/clients/staFilter';
import { hasCloudSettings } from '#/model/devices/getMasterInfo';
import { GUEST_WLAN_ID } from '#/model/scene/config/initNewItem';
import { hasGuestPages } from '#/model/settings/guestPage';
import { takePosterAndPageAlong } from '#/model/settings/posterAndPage';
import { setWireless } from '#/model/settings/setWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { changeWifis, readWifi } from './changeWifis';
import { changesOf, type SsidForm } from './ssidForm';
import {
  checkHomeSsidList,
  findOwn,
  freePlaces,
  isAtGuestPlace,
  isForGuests,
  isHomeRouter,
  isReplaced,
  mayDelete,
  withChanges,
} from './ssids';
import {
  isSettled,
  lastOf,
  recordBeforeWrite,
  settledOf,
  updateDependents,
  vlanOf,
  type WifiFormState,
} from './wifiFormState';

/** Lives as long as a form. */
export type SsidDraft = WifiFormState & {
  before?: SsidForm;
  /** What the form has sent. It may not have arrived. */
  tried: Partial<Ssid>[];
  isDeleted?: boolean;
};

/** Applies the form to the list. Throws the text to show. */
export const withForm = (
  network: NetworkRecord,
  list: Ssid[],
  { ssid, tried }: SsidDraft,
  { ssidName, relatedRadio }: SsidForm,
  changes: Partial<Ssid>,
): Ssid[] => {
  const nextSsids = withChanges(list, ssid, changes, tried);
  // Only a new SSID, a new band or a new guest setting can replace others.
  const isPlaced = !!ssid && !('relatedRadio' in changes || 'isGuest' in changes);
  if (isPlaced || !isHomeRouter(network)) return nextSsids;
  const takenSsids = checkHomeSsidList(nextSsids);
  const isThere = takenSsids.some(
    (otherSsid) => otherSsid.ssidName === ssidName && (otherSsid.relatedRadio ?? '') === relatedRadio,
  );
  if (!isThere) throw new Error(I18n.t('EditNetInfo.hasTheSameRadio'));
  return takenSsids;
};

/** Says what is done: `setWireless` calls every change of a single SSID 'add'. */
const recordOf = (operation: 'add' | 'edit' | 'delete', ssid?: Ssid) => ({
  operation,
  wlanId: ssid?.wlanId,
  ssidId: ssid?.id,
});

/** Runs an `update` that needs the cloud. If that can't be reached on site, the user reads `left` instead. */
const updateThroughCloud = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  update: () => Promise<void>,
  left: string,
) => {
  try {
    if (await hasCloudSettings(network, fromNimbo)) await update();
  } catch (error) {
    if (fromNimbo) throw error;
    if (left) tell('common.notice', left);
    else console.log('what held for the Wi-Fi stays as it was:', reasonOf(error));
  }
};

/** Moves both to the SSID's saved name and number. */
const updatePosterAndPage = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  { ssidName, relatedRadio, isGuest }: SsidForm,
  ssid?: Ssid,
) => {
  const isOwn = (otherSsid: Ssid) => otherSsid.ssidName === ssidName && otherSsid.relatedRadio === relatedRadio;
  const wlanId = Number((await readWifi(network, fromNimbo)).find(isOwn)?.wlanId);
  if (!wlanId) return;
  await takePosterAndPageAlong(network, { wlanId, ssidName }, !ssid && !isGuest, Number(ssid?.wlanId) || wlanId);
};

/** Updates what depends on the saved SSID. */
const updateSaved = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  draft: SsidDraft,
  form: SsidForm,
  changes: Partial<Ssid>,
) => {
  const { ssid } = draft;
  const areGuests = (otherSsid: Ssid) => isForGuests(network, otherSsid);
  const currentSsid: Ssid = {
    ...lastOf(draft),
    ...changes,
    ssidName: form.ssidName,
    wlanId: form.isGuest ? GUEST_WLAN_ID : ssid?.wlanId,
  };
  // Skip needless requests on site: a new password may have cut off the phone.
  if (!fromNimbo && isSettled(draft, areGuests, currentSsid)) return;
  const hasRest = !ssid || 'isGuest' in changes || ('ssidName' in changes && hasGuestPages(network));
  const update = async () => {
    await updateDependents(network, draft, areGuests, currentSsid);
    if (hasRest) await updatePosterAndPage(network, fromNimbo, form, ssid);
  };
  const earlier = [settledOf(draft), lastOf(draft)];
  const isMoved = earlier.some((otherSsid) => otherSsid && vlanOf(otherSsid) !== vlanOf(currentSsid));
  const wereGuests = earlier.every((otherSsid) => otherSsid && areGuests(otherSsid));
  const left = areGuests(currentSsid) ? (isMoved || !wereGuests) && 'guestsUnseen' : isMoved && 'limitUnseen';
  await updateThroughCloud(network, fromNimbo, update, left ? I18n.t(`EditNetInfo.${left}`) : '');
};

export const saveSsid = async (network: NetworkRecord, fromNimbo: boolean, draft: SsidDraft, form: SsidForm) => {
  const { ssid, before, tried } = draft;
  const changes = changesOf(form, before, fromNimbo, tried);
  await changeWifis(
    network,
    fromNimbo,
    (currentSsids) => withForm(network, currentSsids, draft, form, changes),
    async (list, currentSsids) => {
      const storedSsid = findOwn(currentSsids, ssid, [changes, ...tried]);
      if (!storedSsid) await endFormerFilters(network, fromNimbo, freePlaces(network, currentSsids));
      else if (form.isGuest && !isAtGuestPlace(storedSsid))
        await takeFilterAlong(network, fromNimbo, storedSsid.wlanId, GUEST_WLAN_ID);
      if (storedSsid) await recordBeforeWrite(network, fromNimbo, draft, storedSsid, changes);
      tried.push(changes);
      return setWireless(network, list, fromNimbo, 'add', recordOf(ssid ? 'edit' : 'add', ssid), currentSsids);
    },
  );
  await updateSaved(network, fromNimbo, draft, form, changes);
};

/** After a failure, the next call continues where this one stopped. */
export const deleteSsid = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  removedSsid: Ssid,
  draft: SsidDraft = { ssid: removedSsid, tried: [] },
) => {
  let isTaken = false;
  await changeWifis(
    network,
    fromNimbo,
    (list) => {
      const storedSsid = findOwn(list, removedSsid, draft.tried);
      isTaken = !storedSsid && isReplaced(list, removedSsid);
      if (isTaken && !draft.isDeleted) {
        throw new Error(I18n.t('NetSceneSmart.changedMeanwhile', { name: removedSsid.ssidName }));
      }
      // An earlier try may have deleted it without an answer.
      if (!storedSsid) return list;
      if (!mayDelete(network, list, storedSsid)) throw new Error(I18n.t('netInfo.deleteAllNetTip'));
      return list.filter((ssid) => ssid !== storedSsid);
    },
    async (list, currentSsids) => {
      const storedSsid = findOwn(currentSsids, removedSsid, draft.tried) ?? removedSsid;
      await recordBeforeWrite(network, fromNimbo, draft, storedSsid);
      await setWireless(network, list, fromNimbo, 'add', recordOf('delete', storedSsid), currentSsids);
      Object.assign(draft, { isDeleted: true, isHalfway: true });
    },
  );
  // Otherwise the next SSID with its number would get its client filter.
  if (!isTaken) {
    await endFilter(network, fromNimbo, lastOf(draft)?.wlanId).catch((error) => {
      throw new Error(sentences(I18n.t('EditNetInfo.filterStays', { name: removedSsid.ssidName }), reasonOf(error)));
    });
  }
  const update = () => updateDependents(network, draft, (ssid) => isForGuests(network, ssid));
  const vlan = [settledOf(draft) ?? removedSsid, lastOf(draft) ?? removedSsid].map(vlanOf).find((one) => one !== '1');
  await updateThroughCloud(network, fromNimbo, update, vlan ? I18n.t('EditNetInfo.leftUnseen', { vlan }) : '');
};
