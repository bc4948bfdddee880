import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import { demandSameWifi, isTouched, numberFor } from '#/model/scene/config/meanwhile';
import { ssidRow } from '#/model/scene/config/pushRows';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { SceneState } from './sceneState';

const find = (list: SceneBusinessItem[], { wireCfg }: Pick<SceneBusinessItem, 'wireCfg'>) =>
  list.find((business) => Number(business.wireCfg.wlanId) === Number(wireCfg.wlanId));

/**
 * Applies the user's changes to the Wi-Fis that the network has now. Throws if another user has changed or deleted the same one.
 */
export const wifisOver = (
  currentBusinesses: SceneBusinessItem[],
  { before, wirelessList }: Pick<SceneState, 'before' | 'wirelessList'>,
): SceneBusinessItem[] => {
  for (const oldBusiness of before.wirelessList.filter((business) => !find(currentBusinesses, business))) {
    const newBusiness = find(wirelessList, oldBusiness);
    if (newBusiness && isTouched(oldBusiness, newBusiness))
      throw new Error(I18n.t('NetSceneSmart.wifiGone', { ssid: oldBusiness.wireCfg.ssidName }));
  }
  const allBusinesses = currentBusinesses.flatMap((item) => {
    const [oldBusiness, newBusiness] = [find(before.wirelessList, item), find(wirelessList, item)];
    if (!oldBusiness) return [item];
    demandSameWifi(ssidRow(item), oldBusiness, newBusiness);
    return newBusiness
      ? [
          {
            ...item,
            ...changedIn(newBusiness, oldBusiness),
            wireCfg: { ...item.wireCfg, ...changedIn(newBusiness.wireCfg, oldBusiness.wireCfg) },
          },
        ]
      : [];
  });
  const theirs = currentBusinesses.filter((item) => !find(before.wirelessList, item)).map(ssidRow);
  for (const item of wirelessList.filter((business) => !find(before.wirelessList, business))) {
    const taken = allBusinesses.map(({ wireCfg }) => Number(wireCfg.wlanId));
    allBusinesses.push({ ...item, wireCfg: { ...item.wireCfg, wlanId: numberFor(item, theirs, taken) } });
  }
  return allBusinesses;
};
