import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import { demandSameWifi, isTouched, numberFor } from '#/model/scene/config/meanwhile';
import { ssidRow } from '#/model/scene/config/pushRows';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { SceneState } from './sceneState';

const find = (list: SceneBusinessItem[], { wireCfg }: Pick<SceneBusinessItem, 'wireCfg'>) =>
  list.find((one) => Number(one.wireCfg.wlanId) === Number(wireCfg.wlanId));

/**
 * Applies the user's changes to the Wi-Fis that the network has now. Throws if another user has changed or deleted the same one.
 */
export const wifisOver = (
  now: SceneBusinessItem[],
  { before, wirelessList }: Pick<SceneState, 'before' | 'wirelessList'>,
): SceneBusinessItem[] => {
  for (const was of before.wirelessList.filter((one) => !find(now, one))) {
    const is = find(wirelessList, was);
    if (is && isTouched(was, is)) throw new Error(I18n.t('NetSceneSmart.wifiGone', { ssid: was.wireCfg.ssidName }));
  }
  const all = now.flatMap((item) => {
    const [was, is] = [find(before.wirelessList, item), find(wirelessList, item)];
    if (!was) return [item];
    demandSameWifi(ssidRow(item), was, is);
    return is
      ? [{ ...item, ...changedIn(is, was), wireCfg: { ...item.wireCfg, ...changedIn(is.wireCfg, was.wireCfg) } }]
      : [];
  });
  const theirs = now.filter((item) => !find(before.wirelessList, item)).map(ssidRow);
  for (const item of wirelessList.filter((one) => !find(before.wirelessList, one))) {
    const taken = all.map(({ wireCfg }) => Number(wireCfg.wlanId));
    all.push({ ...item, wireCfg: { ...item.wireCfg, wlanId: numberFor(item, theirs, taken) } });
  }
  return all;
};
