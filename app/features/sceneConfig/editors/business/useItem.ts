import { useState } from 'react';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { withVlan } from '#/model/scene/config/initNewItem';
import type { FlowCfg, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { defaultLineNetItem, defaultWireItem } from '#/model/scene/config/sceneDefaults';

/** Returns the defaults for a Wi-Fi or wired network. */
const defaultsFor = (workType: SceneBusinessItem['workType']): SceneBusinessItem => {
  const isWifi = workType === 'wireless';
  const page = isWifi ? 'pageSceneWirelessItem' : 'pageSceneLineNetItem';
  const defaults = structuredClone(isWifi ? defaultWireItem : defaultLineNetItem);
  return {
    ...defaults,
    keyId: 1,
    key: 'user_define_1',
    workName: I18n.t(`${page}.unnamedBusiness1`),
    vlan: '10',
    wireCfg: { wlanId: 0, ssidName: I18n.t(`${page}.unnamedWifi`), ssidPassword: settings.newItemWifiPassword },
    flowCfg: { ...defaults.flowCfg, ...(!isWifi && ({ downRate: '10', upRate: '1' } satisfies Partial<FlowCfg>)) },
    ipRange: { ...defaults.ipRange, ipaddr: '192.168.111.1', ipNum: '250' },
  };
};

/**
 * Returns a copy of a Wi-Fi or wired network for its editor, and a function that changes fields of the copy. Networks
 * for which `hasSwitch` is false can't be switched off, and so begin switched on.
 */
export const useItem = (
  workType: SceneBusinessItem['workType'],
  initState: Partial<SceneBusinessItem>,
  hasSwitch: (item: SceneBusinessItem) => boolean,
) => {
  const [item, setItem] = useState<SceneBusinessItem>(() => {
    const business: SceneBusinessItem = { ...defaultsFor(workType), ...structuredClone(initState) };
    return hasSwitch(business) ? business : { ...business, isOpen: true };
  });
  const change = (fields: Partial<SceneBusinessItem>) =>
    setItem((current) => ({ ...withVlan(current, fields.vlan ?? current.vlan), ...fields }));
  return [item, change] as const;
};
