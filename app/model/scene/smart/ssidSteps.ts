import { Refused } from '#/core/changes/ensureSuccess';
import type { Step } from '#/core/changes/runSteps';
import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  configSmartSceneSsidList,
  deleteSmartSceneSsidInfo,
  type SceneSsidConf,
} from '#/services/cloud/smartSceneNetworks';
import { GUEST_WLAN_ID } from '../config/initNewItem';
import { ssidRowOf } from '../config/pushRows';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { sceneProgramKeyList } from '../sceneTables';
import { readSceneSsids } from './asking';

// The steps that write one Wi-Fi of a scene: its name, password and VLAN.

const program = sceneProgramKeyList.base.key;

/** Returns a Wi-Fi in the form in which it is written, without its hours: they are written separately. */
export const ssidOf = ({ wireCfg, vlan }: Pick<SceneBusinessItem, 'wireCfg' | 'vlan'>): SceneSsidConf =>
  ssidRowOf({ wireCfg, vlan });

/** Converts a Wi-Fi that was read to the form in which it is written. */
const writableSsidOf = ({ wlanId, ssidName, password, vlanId }: SceneSsidConf): SceneSsidConf => ({
  wlanId: Number(wlanId),
  ssidName,
  password: password || '',
  vlanId: Number(vlanId),
  isOpen: !password,
  isGuest: Number(wlanId) === GUEST_WLAN_ID,
});

/** Whether the cloud has left out the password. For an open Wi-Fi, `isOpen` is true or the password is empty. */
export const lacksPassword = ({ isOpen, password }: { isOpen?: boolean; password?: string | null }) =>
  !isOpen && (typeof password !== 'string' || (isOpen === false && !password));

const readSsid = async (network: NetworkRecord, number: number) =>
  (await readSceneSsids(network)).find(({ wlanId }) => Number(wlanId) === number);

/**
 * Returns the Wi-Fi with this number, if there is one. Throws if it has none of these names: another user has taken the
 * number.
 */
export const readOwnSsid = async (network: NetworkRecord, wlanId: number, names: (string | undefined)[]) => {
  const currentSsid = await readSsid(network, wlanId);
  if (!currentSsid || names.includes(currentSsid.ssidName)) return currentSsid;
  throw new Refused(I18n.t('NetSceneSmart.wifiTaken', { ssid: currentSsid.ssidName }));
};

/**
 * Returns the step that saves a Wi-Fi's name, password and VLAN. What doesn't differ from `oldSsid` stays as it is at
 * that moment, since another user may have changed it. Without `oldSsid`, the Wi-Fi is new.
 */
const writeSsidStep = (network: NetworkRecord, newSsid: SceneSsidConf, oldSsid?: SceneSsidConf): Step => {
  const changes = oldSsid ? changedIn(newSsid, oldSsid) : newSsid;
  return {
    run: async () => {
      const currentSsid = await readOwnSsid(network, newSsid.wlanId, [newSsid.ssidName, oldSsid?.ssidName]);
      const keptValues = currentSsid && oldSsid ? writableSsidOf(currentSsid) : newSsid;
      const { ssidName, password, vlanId } = { ...keptValues, ...changes };
      if (!password && currentSsid && lacksPassword(currentSsid))
        throw new Refused(I18n.t('pageSceneConfig.passwordUnread', { name: ssidName }));
      const row: SceneSsidConf = { ...newSsid, ssidName, password, vlanId, isOpen: !password };
      await atCloud(network, (groupId) => configSmartSceneSsidList(groupId, [row], program));
    },
    isDone: async () => {
      const currentSsid = await readSsid(network, newSsid.wlanId);
      return !!currentSsid && !Object.keys(changedIn(changes, writableSsidOf(currentSsid))).length;
    },
  };
};

/** Returns the step that changes a Wi-Fi. What the user hasn't changed stays as it is at that moment. */
export const changeSsidStep = (network: NetworkRecord, newSsid: SceneSsidConf, oldSsid: SceneSsidConf): Step => ({
  ...writeSsidStep(network, newSsid, oldSsid),
  undo: writeSsidStep(network, oldSsid, newSsid),
});

const deleteStep = (network: NetworkRecord, ssid: SceneSsidConf): Step => ({
  run: async () => {
    // Another user may have deleted it, or given its number to another Wi-Fi.
    if (!(await readOwnSsid(network, ssid.wlanId, [ssid.ssidName]))) return;
    await atCloud(network, (groupId) => deleteSmartSceneSsidInfo(groupId, ssid.wlanId, program));
  },
  isDone: async () => !(await readSsid(network, ssid.wlanId)),
});

/** Returns the step that deletes a Wi-Fi. `currentSsid`: the Wi-Fi as the cloud has it now. */
export const deleteSsidStep = (network: NetworkRecord, ssid: SceneSsidConf, currentSsid?: SceneSsidConf): Step => {
  // If the cloud has left out the password, the Wi-Fi would come back open to everybody.
  const mayComeBack = currentSsid && !lacksPassword(currentSsid);
  return {
    ...deleteStep(network, ssid),
    undo: mayComeBack ? writeSsidStep(network, writableSsidOf(currentSsid)) : undefined,
  };
};

/** Returns the step that adds a Wi-Fi. */
export const addSsidStep = (network: NetworkRecord, ssid: SceneSsidConf): Step => ({
  ...writeSsidStep(network, ssid),
  undo: deleteStep(network, ssid),
});
