import { Refused } from '#/core/changes/ensureSuccess';
import type { Step } from '#/core/changes/runSteps';
import { addLeftText, type ReportedStep } from '#/core/changes/runStepsAndReport';
import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import { endFormerFilters } from '#/model/clients/staFilter';
import { atCloud } from '#/model/cloud/atCloud';
import { hasGuestPages } from '#/model/settings/guestPage';
import { takePosterAndPageAlong } from '#/model/settings/posterAndPage';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  configSmartSceneSsidList,
  deleteSmartSceneSsidInfo,
  type SceneSsidConf,
} from '#/services/cloud/smartSceneNetworks';
import { freeNumber, GUEST_WLAN_ID } from '../config/initNewItem';
import { ssidRow } from '../config/pushRows';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { sceneProgramKeyList } from '../sceneTables';
import { alongSteps } from './addressesAlong';
import { lookAgain, readSceneSsids, readVlanPools } from './asking';
import { blockSteps, unblockSteps } from './reach';
import {
  askForVlan,
  businessChange,
  hasOtherUse,
  isTaken,
  poolSteps,
  usersOf,
  type VlanUser,
  vlanRemoval,
  withoutUser,
} from './vlanPools';
import { recordOf } from './vlanRecords';
import { passVlanFirst } from './wifiAlong';

const program = sceneProgramKeyList.base.key;

/** Leaves out the hours, which are written separately. */
const ssidOf = ({ wireCfg, vlan }: Pick<SceneBusinessItem, 'wireCfg' | 'vlan'>): SceneSsidConf =>
  ssidRow({ wireCfg, vlan });

/** Converts a Wi-Fi that was read to the form in which it is written. */
const rowOf = ({ wlanId, ssidName, password, vlanId }: SceneSsidConf): SceneSsidConf => ({
  wlanId: Number(wlanId),
  ssidName,
  password: password || '',
  vlanId: Number(vlanId),
  isOpen: !password,
  isGuest: Number(wlanId) === GUEST_WLAN_ID,
});

/** Whether the cloud has left out the password. For an open Wi-Fi, `isOpen` is true or the password is empty. */
const isUnread = ({ isOpen, password }: { isOpen?: boolean; password?: string | null }) =>
  !isOpen && (typeof password !== 'string' || (isOpen === false && !password));

/**
 * Returns the Wi-Fi with this number, if there is one. Throws if it has none of these names: another user has taken the number.
 */
const demandPlace = async (network: NetworkRecord, wlanId: number, names: (string | undefined)[]) => {
  const currentSsid = (await readSceneSsids(network)).find((ssid) => Number(ssid.wlanId) === wlanId);
  if (!currentSsid || names.includes(currentSsid.ssidName)) return currentSsid;
  throw new Refused(I18n.t('NetSceneSmart.wifiTaken', { ssid: currentSsid.ssidName }));
};

/** Writes a Wi-Fi. What doesn't differ from `formerSsid` stays as it is at that moment. */
const putting = (network: NetworkRecord, wantedSsid: SceneSsidConf, formerSsid?: SceneSsidConf): Step => {
  const changes = formerSsid ? changedIn(wantedSsid, formerSsid) : wantedSsid;
  return {
    run: async () => {
      const currentSsid = await demandPlace(network, wantedSsid.wlanId, [wantedSsid.ssidName, formerSsid?.ssidName]);
      const { ssidName, password, vlanId } = {
        ...wantedSsid,
        ...(currentSsid && formerSsid && rowOf(currentSsid)),
        ...changes,
      };
      if (!password && currentSsid && isUnread(currentSsid))
        throw new Refused(I18n.t('pageSceneConfig.passwordUnread', { name: ssidName }));
      const row = { ...wantedSsid, ssidName, password, vlanId, isOpen: !password };
      await atCloud(network, (groupId) => configSmartSceneSsidList(groupId, [row], program));
    },
    isDone: async () => {
      const currentSsid = (await readSceneSsids(network)).find((ssid) => Number(ssid.wlanId) === wantedSsid.wlanId);
      return !!currentSsid && !Object.keys(changedIn(changes, rowOf(currentSsid))).length;
    },
  };
};

const MAX_NUMBER_TRIES = 3;

/**
 * Adds a Wi-Fi. Two users may get the same free number at the same time, so it is read again after a moment. If the other user's
 * Wi-Fi is there, this one gets another number, which is also set in `ssid` and `wireCfg`.
 */
const adding = (network: NetworkRecord, ssid: SceneSsidConf, { wireCfg }: SceneBusinessItem): Step => {
  const others = (ssids: SceneSsidConf[] = []) =>
    ssids.find((otherSsid) => Number(otherSsid.wlanId) === ssid.wlanId && otherSsid.ssidName !== ssid.ssidName);
  const { run, ...step } = putting(network, ssid);
  return {
    ...step,
    run: async () => {
      let ssids = await readSceneSsids(network);
      for (let tries = 0; tries < MAX_NUMBER_TRIES; tries++) {
        // There is only one number for guests. `run` throws if another Wi-Fi has it.
        if (others(ssids) && ssid.wlanId !== GUEST_WLAN_ID) {
          ssid.wlanId = freeNumber(ssids.map(({ wlanId }) => Number(wlanId)));
          wireCfg.wlanId = ssid.wlanId;
          await endFormerFilters(network, true, [ssid.wlanId]);
        }
        await run();
        ssids = (await lookAgain(() => readSceneSsids(network))) ?? [];
        if (!others(ssids)) return;
      }
      await demandPlace(network, ssid.wlanId, [ssid.ssidName]);
    },
  };
};

const fields = ['ssidName', 'password', 'vlanId'] as const;

/** Restores `formerSsid` after `made` was written, except for what another user has changed since. */
const restoring = (network: NetworkRecord, formerSsid: SceneSsidConf, made: SceneSsidConf): Step => {
  const formerOver = (currentSsid: SceneSsidConf): SceneSsidConf => {
    const row = rowOf(currentSsid);
    const ownFields = fields.filter((name) => made[name] !== formerSsid[name] && row[name] === made[name]);
    return { ...row, ...Object.fromEntries(ownFields.map((name) => [name, formerSsid[name]])) };
  };
  return {
    run: async () => {
      const currentSsid = await demandPlace(network, made.wlanId, [made.ssidName, formerSsid.ssidName]);
      if (currentSsid) await putting(network, formerOver(currentSsid), rowOf(currentSsid)).run();
    },
    isDone: async () => {
      const currentSsid = (await readSceneSsids(network)).find((ssid) => Number(ssid.wlanId) === made.wlanId);
      return !!currentSsid && !Object.keys(changedIn(formerOver(currentSsid), rowOf(currentSsid))).length;
    },
  };
};

const removing = (network: NetworkRecord, ssid: SceneSsidConf): Step => ({
  run: async () => {
    // Another user may have deleted it, or given its number to another Wi-Fi.
    if (!(await demandPlace(network, ssid.wlanId, [ssid.ssidName]))) return;
    await atCloud(network, (groupId) => deleteSmartSceneSsidInfo(groupId, ssid.wlanId, program));
  },
  isDone: async () => !(await readSceneSsids(network)).some((otherSsid) => Number(otherSsid.wlanId) === ssid.wlanId),
});

/**
 * Returns the step that lets the guest page follow its Wi-Fi to another name. A new Wi-Fi doesn't get the page or
 * the poster of a deleted one.
 */
const pageSteps = (network: NetworkRecord, ssid: SceneSsidConf, formerSsid?: SceneSsidConf): ReportedStep[] => {
  if (formerSsid && (!hasGuestPages(network) || ssid.ssidName === formerSsid.ssidName)) return [];
  const follow = (ssidName: string) => () =>
    takePosterAndPageAlong(network, { ...ssid, ssidName }, !formerSsid && ssid.wlanId !== GUEST_WLAN_ID);
  const run = follow(ssid.ssidName);
  // The name that the page has can't be read.
  const back = formerSsid && { isBegun: async () => true, undo: { run: follow(formerSsid.ssidName) } };
  return [{ run, ...back, leftText: '' }];
};

type Form = [network: NetworkRecord, item: SceneBusinessItem, all?: VlanUser[], before?: Partial<SceneBusinessItem>];

/**
 * Returns the steps that save a Wi-Fi of the scene with its addresses, limits and, for guests, their isolation. Throws if the
 * network can't take its VLAN. `before`: the Wi-Fi before the change; undefined if it is new. `passVlan`: the step that clients
 * need to be connected at all.
 */
export const wifiSteps = async (
  network: NetworkRecord,
  item: SceneBusinessItem,
  allBusinesses: VlanUser[] = [],
  before?: Partial<SceneBusinessItem>,
  passVlan?: Step,
): Promise<ReportedStep[]> => {
  const ssid = ssidOf(item);
  await askForVlan(network, item);
  const hasPlace = !!before || ssid.wlanId === GUEST_WLAN_ID;
  const names = [ssid.ssidName, before?.wireCfg?.ssidName];
  const currentSsid = hasPlace ? await demandPlace(network, ssid.wlanId, names) : undefined;
  // If the cloud has left out the password, writing the Wi-Fi without one would open it to everybody.
  if (!ssid.password && currentSsid && isUnread(currentSsid)) {
    throw new Refused(I18n.t('pageSceneConfig.passwordUnread', { name: ssid.ssidName }));
  }
  const { vlan, wireCfg } = before ?? {};
  const formerSsid = vlan && wireCfg ? ssidOf({ vlan, wireCfg }) : undefined;
  const writing = formerSsid
    ? { ...putting(network, ssid, formerSsid), undo: restoring(network, formerSsid, ssid) }
    : { ...adding(network, ssid, item), undo: removing(network, ssid) };
  const { enter, leave, ...addresses } = await poolSteps(network, { item, before, all: allBusinesses }, program);
  const change = businessChange(addresses, item, before, allBusinesses);
  const oldBusiness = vlan ? { ...item, ...before } : undefined;
  const reachChange = { allBusinesses, oldBusiness, newBusiness: item };
  const blocks = await blockSteps(network, reachChange);
  const unblocks = await unblockSteps(network, reachChange);

  return [
    ...enter,
    // The VLAN is blocked before guests are in it: if that is refused, the user may give up.
    ...blocks,
    writing,
    ...addLeftText(
      'EditNetInfo.limitStays',
      passVlanFirst(passVlan, [...leave, ...unblocks, ...(await alongSteps(network, change))]),
    ),
    ...pageSteps(network, ssid, formerSsid),
  ];
};

/**
 * Returns the steps that delete a Wi-Fi of the scene, and its VLAN unless another business uses that: then `isAlone` is false.
 */
export const wifiRemoval = async (
  ...[network, item, allBusinesses = []]: Form
): Promise<{ steps: ReportedStep[]; isAlone: boolean }> => {
  const vlans = await readVlanPools(network, true);
  const record = recordOf(vlans, item.vlan);
  const isShared = usersOf(item.vlan, item, allBusinesses).length > 0 || (!!record && hasOtherUse(record, item));
  const ssid = ssidOf(item);
  const currentSsid = await demandPlace(network, ssid.wlanId, [ssid.ssidName]);
  // If the cloud has left out the password, the Wi-Fi would come back open to everybody.
  const undo = currentSsid && !isUnread(currentSsid) ? putting(network, rowOf(currentSsid)) : undefined;
  const ending = isShared ? [] : vlanRemoval(network, record, program, (vlan) => isTaken(network, vlan, item));
  const change = withoutUser(item, allBusinesses, vlans, ending.length ? record : undefined);
  const steps = [
    { ...removing(network, ssid), undo },
    ...addLeftText('NetSceneSmart.restStays', [
      ...ending,
      ...(await unblockSteps(network, { allBusinesses, oldBusiness: item })),
      ...(await alongSteps(network, change)),
    ]),
  ];
  return { steps, isAlone: ending.length > 0 };
};
