import { NewAccessNotices } from '#/components/network/NewAccessNotices';
import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { GUEST_WLAN_ID, nameOfBusiness } from '#/model/scene/config/initNewItem';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { MovedNotice } from '../address/MovedNotice';
import type { ItemParams } from '../routes';

type Props = { params: ItemParams; item: SceneBusinessItem };

/** Says what a new name or password means for the Wi-Fi's clients and for all that uses the old ones. */
export function AccessNotices({ params, item }: Props) {
  const before = params.before?.wireCfg;
  const { wlanId = 0, ssidName, ssidPassword } = item.wireCfg;
  const isRenamed = ssidName !== before?.ssidName;
  return before && (isRenamed || ssidPassword !== before.ssidPassword) ? (
    <NewAccessNotices network={params.network} fromNimbo {...{ wlanId, isRenamed }} />
  ) : null;
}

/** Says that a new Wi-Fi is for guests, because only their number is free. */
export function LastNumberNotice({ initState, isEdit }: Pick<ItemParams, 'initState' | 'isEdit'>) {
  const isForGuests = !isEdit && initState.wireCfg?.wlanId === GUEST_WLAN_ID;
  return isForGuests ? <Notice text={I18n.t('wifi.onlyGuestsLeft')} /> : null;
}

/** Warns that the networks that stay in a VLAN without the guests can reach the other networks again. */
function GuestsLeaveNotice({ params, item }: Props) {
  const { vlan: oldVlan, wireCfg } = params.before ?? {};
  const areGuests = Number(wireCfg?.wlanId) === GUEST_WLAN_ID;
  const leavesVlan = oldVlan !== '1' && (!item.isOpen || item.vlan !== oldVlan);
  if (!areGuests || !leavesVlan) return null;
  const remainingBusinesses = params.allItemList.filter(({ key, vlan }) => key !== item.key && vlan === oldVlan);
  const names = listed(remainingBusinesses.map(nameOfBusiness));
  return names ? <Notice text={I18n.t('EditNetInfo.guestsLeave', { vlan: oldVlan, names })} /> : null;
}

/** Says what happens to the clients of a Wi-Fi or wired network if it is deleted or gets other addresses. */
export function EditNotices({ params, item }: Props) {
  const { before } = params;
  const isWifi = item.workType === 'wireless';
  return (
    <>
      {before && !item.isOpen ? (
        <Notice text={I18n.t(isWifi ? 'sceneApply.confirmCloseVwifiHint' : 'NetSceneSmart.deleteWiredTip')} />
      ) : (
        <MovedNotice before={before} item={item} />
      )}
      <GuestsLeaveNotice params={params} item={item} />
    </>
  );
}
