import { useState } from 'react';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { defaultLineNetItem, defaultWireItem } from '#/model/scene/config/sceneDefaults';

/** Returns the defaults for a business. */
const defaultsFor = (workType: SceneBusinessItem['workType']): SceneBusinessItem => {
  const isWifi = workType === 'wireless';
  const page = isWifi ? 'pageSceneWirelessItem' : 'pageSceneLineNetItem';
  const base = structuredClone(isWifi ? defaultWireItem : defaultLineNetItem);
  return {
    ...base,
    keyId: 1,
    key: 'user_define_1',
    workName: I18n.t(`${page}.unnamedBusiness1`),
    vlan: '10',
    wireCfg: { wlanId: 0, ssidName: I18n.t(`${page}.unnamedWifi`), ssidPassword: settings.newItemWifiPassword },
    flowCfg: { ...base.flowCfg, ...(!isWifi && { downRate: '10', upRate: '1' }) },
    ipRange: { ...base.ipRange, ipaddr: '192.168.111.1', ipNum: '250' },
  };
};

/** Returns a copy of the business to edit. A business without a switch of its own is always on. */
export const useItem = (
  workType: SceneBusinessItem['workType'],
  givenBusiness: Partial<SceneBusinessItem>,
  hasSwitch: (item: SceneBusinessItem) => boolean,
) => {
  const [item, setItem] = useState<SceneBusinessItem>(() => {
    const all = { ...defaultsFor(workType), ...structuredClone(givenBusiness) };
    return hasSwitch(all) ? all : { ...all, isOpen: true };
  });
  const unnamed = (vlanEn: string) =>
    I18n.t(`pageSceneConfig.${workType === 'wireless' ? 'unnamedWirelessNet' : 'unnamedWiredNet'}`, { vlanEn });
  const change = (fields: Partial<SceneBusinessItem>) =>
    setItem((currentBusiness) => {
      // A name that was made from the VLAN follows it.
      const isRenamed = fields.vlan !== undefined && currentBusiness.workName === unnamed(currentBusiness.vlan);
      return { ...currentBusiness, ...(isRenamed && { workName: unnamed(fields.vlan ?? '') }), ...fields };
    });
  return [item, change] as const;
};
