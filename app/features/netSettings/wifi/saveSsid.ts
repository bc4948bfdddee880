import { tell } from '#/components/overlay/tell';
import { Constant } from '#/core/constants/Constant';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { isKumaApOnline } from '#/model/catalog/deviceKinds';
import { endFilter, endFormerFilters, takeFilterAlong } from '#/model/clients/staFilter';
import { GUESTS } from '#/model/scene/config/initNewItem';
import { type FollowedWifi, takeWifiAlong } from '#/model/scene/smart/wifiAlong';
import { getWirelessPortalInfo } from '#/model/settings/portal';
import { setWireless } from '#/model/settings/setWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { saveGuestPage } from '../cloudWifi/guestPage';
import { changeWifis, readWifi } from './changeWifis';
import { changesOf, type SsidForm } from './ssidForm';
import {
  checkHomeSsidList,
  freePlaces,
  isAtGuestPlace,
  isForGuests,
  isHomeRouter,
  mayDelete,
  sameSsid,
  withChanges,
} from './ssids';

/**
 * What a form edits, for as long as it lasts: an SSID as it was read, or a new one. `tried`: what it has sent, of which the user
 * may not know what became.
 */
export type SsidDraft = { ssid?: Ssid; before?: SsidForm; tried: Partial<Ssid>[] };

/** The list as the form wants it. Fails with the text to show. */
export const withForm = (
  network: NetworkRecord,
  list: Ssid[],
  { ssid, tried }: SsidDraft,
  { ssidName, relatedRadio }: SsidForm,
  changes: Partial<Ssid>,
): Ssid[] => {
  const next = withChanges(list, ssid, changes, tried);
  if (!isHomeRouter(network)) return next;
  const taken = checkHomeSsidList(next);
  const isThere = taken.some((one) => one.ssidName === ssidName && (one.relatedRadio ?? '') === relatedRadio);
  if (!isThere) throw new Error(I18n.t('EditNetInfo.hasTheSameRadio'));
  return taken;
};

const recordOf = (operation: 'add' | 'edit' | 'delete', ssid?: Ssid) => ({
  operation,
  wlanId: ssid?.wlanId,
  ssidId: ssid?.id,
});

/** What only the cloud can take along. On site the phone may have no Internet. */
const followWith = async (network: NetworkRecord, fromNimbo: boolean, wifi: FollowedWifi) => {
  if (!network.nimboGroupId) return;
  await takeWifiAlong(network, wifi).catch((error) => {
    if (fromNimbo) throw error;
    const { isGuests, former, vlan } = wifi;
    if (vlan && isGuests) tell('common.notice', I18n.t('EditNetInfo.guestsUnseen'));
    else if (vlan && former.some((one) => one !== vlan)) tell('common.notice', I18n.t('EditNetInfo.limitUnseen'));
    else console.log('what held in the VLAN of the Wi-Fi stays there:', reasonOf(error));
  });
};

/** The page that guests see first follows its Wi-Fi to another name. Where there is none, nothing is written. */
const followWithPage = async (network: NetworkRecord, { ssidName, relatedRadio }: SsidForm, isNew: boolean) => {
  const isOwn = (one: Ssid) => one.ssidName === ssidName && one.relatedRadio === relatedRadio;
  const wlanId = Number((await readWifi(network, true)).find(isOwn)?.wlanId);
  const { zonePo } = wlanId ? await getWirelessPortalInfo(network, wlanId) : {};
  if (zonePo?.portalId) await saveGuestPage(network, wlanId, ssidName, isNew);
};

export const saveSsid = async (network: NetworkRecord, fromNimbo: boolean, draft: SsidDraft, form: SsidForm) => {
  const { ssid, before, tried } = draft;
  const changes = changesOf(form, before, fromNimbo, tried);
  const wasGuests = !!ssid && isForGuests(network, ssid);
  const becomesGuests = form.isGuest && !wasGuests;
  await changeWifis(
    network,
    fromNimbo,
    (now) => withForm(network, now, draft, form, changes),
    async (list, now) => {
      if (!ssid) await endFormerFilters(network, fromNimbo, freePlaces(network, now));
      else if (becomesGuests && !isAtGuestPlace(ssid)) await takeFilterAlong(network, fromNimbo, ssid.wlanId, GUESTS);
      tried.push(changes);
      return setWireless(network, list, fromNimbo, 'add', recordOf(ssid ? 'edit' : 'add', ssid), now);
    },
  );
  const sent = tried.flatMap(({ vlanId }) => (vlanId && `${vlanId}` !== form.vlanId ? `${vlanId}` : []));
  const names = [...(ssid ? [ssid.ssidName] : []), ...tried.flatMap(({ ssidName }) => ssidName ?? []), form.ssidName];
  const former = [...(ssid && !becomesGuests ? [`${ssid.vlanId || 1}`] : []), ...sent];
  const isMoved = !ssid || former.some((vlan) => vlan !== form.vlanId);
  const isGuests = becomesGuests || wasGuests;
  const triedFor = isGuests ? [] : tried.filter(({ isGuest }) => isGuest === 'true');
  const noGuestsIn = triedFor.map(({ vlanId = ssid?.vlanId }) => `${vlanId || 1}`);
  // On site the phone has lost the Wi-Fi that got another password.
  if (fromNimbo || becomesGuests || noGuestsIn.length || isMoved || names.some((name) => name !== form.ssidName)) {
    const wlanId = becomesGuests ? GUESTS : Number(ssid?.wlanId) || undefined;
    await followWith(network, fromNimbo, { names, isGuests, noGuestsIn, former, vlan: form.vlanId, wlanId });
  }
  if (changes.ssidName && fromNimbo && Constant.isIntlVersion() && isKumaApOnline(network)) {
    await followWithPage(network, form, !ssid);
  }
};

/** Another press goes on where it broke off. */
export const deleteSsid = async (network: NetworkRecord, fromNimbo: boolean, gone: Ssid) => {
  await changeWifis(
    network,
    fromNimbo,
    (list) => {
      // The answer to an earlier try may have been lost.
      if (!list.some((one) => sameSsid(one, gone))) return list;
      if (!mayDelete(network, list, gone)) throw new Error(I18n.t('netInfo.deleteAllNetTip'));
      return list.filter((one) => !sameSsid(one, gone));
    },
    (list, now) => setWireless(network, list, fromNimbo, 'add', recordOf('delete', gone), now),
  );
  // Who was kept off it would otherwise be kept off the next one with its number.
  await endFilter(network, fromNimbo, gone.wlanId).catch((error) => {
    throw new Error(sentences(I18n.t('EditNetInfo.filterStays', { name: gone.ssidName }), reasonOf(error)));
  });
  const [former, wlanId] = [[`${gone.vlanId || 1}`], Number(gone.wlanId) || undefined];
  await followWith(network, fromNimbo, {
    names: [gone.ssidName],
    isGuests: isForGuests(network, gone),
    former,
    wlanId,
  });
};
