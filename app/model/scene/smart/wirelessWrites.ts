import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  configSmartSceneAcl,
  configSmartSceneSsidList,
  deleteSmartSceneSsidInfo,
  getSmartSceneAclInfo,
  type SceneSsidConf,
} from '#/services/cloud/smartSceneNetworks';
import { isDefaultVlan } from '../config/cloudVlans';
import { ssidRow } from '../config/pushRows';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { sceneProgramKeyList } from '../sceneTables';
import { demandAnswer, type Outcome, outcomeOf, Refused, readSsids, readVlans, write } from './asking';
import { GUESTS } from './getSmartSceneWirelessList';
import { deleteLimits, writeLimits } from './limits';
import { askForVlan, deleteVlan, hasOtherUse, putVlanPool, usersOf, type VlanUser } from './vlanPools';
import { recordOf } from './vlanRecords';

const program = sceneProgramKeyList.base.key;

/** Its times are written apart. */
const ssidOf = ({ wireCfg, vlan }: Pick<SceneBusinessItem, 'wireCfg' | 'vlan'>): SceneSsidConf =>
  ssidRow({ wireCfg, vlan });

const putSsid = (network: NetworkRecord, ssid: SceneSsidConf) =>
  write(
    network,
    (groupId) => configSmartSceneSsidList(groupId, [ssid], program),
    async () =>
      (await readSsids(network)).some(
        (one) =>
          Number(one.wlanId) === ssid.wlanId &&
          one.ssidName === ssid.ssidName &&
          (one.password || '') === ssid.password &&
          Number(one.vlanId) === ssid.vlanId,
      ),
  );

const removeSsid = (network: NetworkRecord, wlanId: number) =>
  write(
    network,
    (groupId) => deleteSmartSceneSsidInfo(groupId, wlanId, program),
    async () => !(await readSsids(network)).some((one) => Number(one.wlanId) === wlanId),
  );

/** An open Wi-Fi says so, or has an empty password. */
const isUnread = ({ isOpen, password }: { isOpen?: boolean; password?: string | null }) =>
  !isOpen && (typeof password !== 'string' || (isOpen === false && !password));

/** The Wi-Fi of that number. Fails when a colleague was quicker, and another one has the number by now. */
const demandPlace = async (network: NetworkRecord, wlanId: number, names: (string | undefined)[]) => {
  const present = (await readSsids(network)).find((one) => Number(one.wlanId) === wlanId);
  if (!present || names.includes(present.ssidName)) return present;
  throw new Refused(I18n.t('NetSceneSmart.wifiTaken', { ssid: present.ssidName }));
};

/** The name of another Wi-Fi in the VLAN. */
const neighbourIn = (vlan: string | undefined, item: SceneBusinessItem, all: VlanUser[]) =>
  usersOf(vlan, item, all).find(({ workType }) => workType === 'wireless')?.wireCfg?.ssidName;

/** Guests don't reach the other networks. The default LAN is everybody's. */
const isolateGuests = async (network: NetworkRecord, { wlanId, vlanId }: SceneSsidConf) => {
  if (wlanId !== GUESTS || !vlanId || isDefaultVlan(vlanId)) return;
  const { list = [] } = await demandAnswer(network, getSmartSceneAclInfo);
  if (list.some((vlan) => Number(vlan) === vlanId)) return;
  await write(network, (groupId) => configSmartSceneAcl({ groupId, enable: true, vlanList: [vlanId] }));
};

/**
 * Saves a Wi-Fi of the scene with its addresses, its limits and, for guests, their isolation. Without room for its VLAN all
 * stays as it was. `before`: the Wi-Fi as it was; a new one was nothing.
 */
export const setSmartSceneWireless = (
  network: NetworkRecord,
  item: SceneBusinessItem,
  all: VlanUser[] = [],
  before?: Partial<SceneBusinessItem>,
): Promise<Outcome> =>
  outcomeOf(async () => {
    const ssid = ssidOf(item);
    await askForVlan(network, item);
    const present = await demandPlace(network, ssid.wlanId, [ssid.ssidName, before?.wireCfg?.ssidName]);
    // Without a password that the cloud doesn't tell, the Wi-Fi would be opened to everybody.
    if (!ssid.password && present && isUnread(present)) {
      throw new Refused(I18n.t('pageSceneConfig.passwordUnread', { name: ssid.ssidName }));
    }
    await putSsid(network, ssid);
    try {
      await putVlanPool(network, { item, before, all }, program);
    } catch (error) {
      const { vlan, wireCfg } = before ?? {};
      const undo = vlan && wireCfg ? putSsid(network, ssidOf({ vlan, wireCfg })) : removeSsid(network, ssid.wlanId);
      await undo.catch((reason) => console.log('the Wi-Fi is left without addresses', reason));
      throw error;
    }
    const failures: unknown[] = [];
    const note = (error: unknown) => void failures.push(error);
    await isolateGuests(network, ssid).catch(note);
    const heir = before?.vlan === item.vlan ? undefined : neighbourIn(before?.vlan, item, all);
    await writeLimits(network, item, before, heir).catch(note);
    if (failures.length) throw failures[0];
    return undefined;
  });

/** Deletes a Wi-Fi of the scene, and its VLAN unless somebody else uses that. */
export const deleteSmartSceneWireless = (
  network: NetworkRecord,
  item: SceneBusinessItem,
  all: VlanUser[] = [],
): Promise<Outcome> =>
  outcomeOf(async () => {
    const vlans = await readVlans(network, true);
    const { wlanId, ssidName } = item.wireCfg;
    await demandPlace(network, Number(wlanId), [ssidName]);
    await removeSsid(network, Number(wlanId));
    const record = recordOf(vlans, item.vlan);
    const isShared = usersOf(item.vlan, item, all).length > 0 || (!!record && hasOtherUse(record, item));
    const isDeleted = !isShared && (await deleteVlan(network, record, program));
    await deleteLimits(network, item, !isShared, neighbourIn(item.vlan, item, all));
    return isDeleted ? I18n.t('NetSceneSmart.deleteSuccess') : undefined;
  });
