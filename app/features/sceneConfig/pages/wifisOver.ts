import { changedIn } from '#/core/helpers/changedIn';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { freeWlanId } from './openItem';
import type { SceneState } from './sceneState';

/** What the user has changed of the network's Wi-Fis, laid over those that it has by now. */
export const wifisOver = (
  now: SceneBusinessItem[],
  { before, wirelessList }: Pick<SceneState, 'before' | 'wirelessList'>,
): SceneBusinessItem[] => {
  const find = (list: SceneBusinessItem[], { wireCfg }: SceneBusinessItem) =>
    list.find((one) => Number(one.wireCfg.wlanId) === Number(wireCfg.wlanId));
  const kept = now.flatMap((item) => {
    const [was, is] = [find(before.wirelessList, item), find(wirelessList, item)];
    if (!was) return [item];
    return is
      ? [{ ...item, ...changedIn(is, was), wireCfg: { ...item.wireCfg, ...changedIn(is.wireCfg, was.wireCfg) } }]
      : [];
  });
  const all = [...kept];
  const added = wirelessList.filter((item) => !find(before.wirelessList, item));
  for (const item of added) {
    const present = find(all, item);
    // Ours, of a try whose answer got lost; otherwise a colleague has taken its number.
    if (present?.wireCfg.ssidName === item.wireCfg.ssidName) all[all.indexOf(present)] = item;
    else if (!present) all.push(item);
    else all.push({ ...item, wireCfg: { ...item.wireCfg, wlanId: freeWlanId([...all, ...added]) } });
  }
  return all;
};
