import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { nameOfBusiness } from './initNewItem';
import { hoursOf } from './planLists';
import type { FlowCfg, SceneBusinessItem } from './SceneWorkConfig';
import { hasOwnItem } from './transNimboConfigToWorkConfig';

// Two users change the same network. Each Wi-Fi, wired network and port is compared in three versions: as the page
// opened it (`before`), as this user wants it (`after`), and as the devices have it now (`current`). What only one user
// has changed holds. If both have changed the same setting to different values, the plan gets the present one, and the
// user is told. What he applies then is his decision.

/** Returns the value that holds. If both users have changed it, that is the present one. */
export const mergeValue = <T>(before: T, after: T, current: T): T =>
  CompareTwoObj(current, before) && !CompareTwoObj(after, before) ? after : current;

/** Returns the record with the fields that hold. */
const mergeFields = <T extends object>(before: T, after: T, current: T): T => {
  const fields = Object.keys({ ...current, ...after }) as (keyof T)[];
  return Object.fromEntries(
    fields.map((field) => [field, mergeValue(before[field], after[field], current[field])]),
  ) as T;
};

/** A business takes these along to another VLAN. */
const placeOf = ({ vlan, ipRange, dhcpPosition, dhcpPoolSn }: SceneBusinessItem) => ({
  vlan,
  ipRange,
  dhcpPosition,
  dhcpPoolSn,
});

/** Returns a Wi-Fi or wired network with the settings that hold. */
export const mergeBusiness = (
  before: SceneBusinessItem,
  after: SceneBusinessItem,
  current: SceneBusinessItem,
): SceneBusinessItem => {
  const isMovedByOthers = 'place' in changedSettings(current, before);
  return {
    ...mergeFields(before, after, current),
    ...placeOf(isMovedByOthers || !('place' in changedSettings(after, before)) ? current : after),
    // The network gives a new Wi-Fi its number.
    wireCfg: { ...mergeFields(before.wireCfg, after.wireCfg, current.wireCfg), wlanId: current.wireCfg.wlanId },
  };
};

/** Returns the limits that apply, or undefined without any. */
const limitsOf = ({ isLimit, mode, downRate, upRate, downRateG, upRateG }: FlowCfg) =>
  isLimit ? [mode, downRate, upRate, downRateG, upRateG].map(String) : undefined;

/** Returns the settings of a Wi-Fi or wired network that users change, each in a form that can be compared. */
const settingsOf = (business: SceneBusinessItem) => {
  const { wireCfg, vlan, ipRange, dhcpPosition, flowCfg, canGotoExtNet, canGotoOtherLan } = business;
  return {
    name: nameOfBusiness(business),
    password: wireCfg.ssidPassword,
    // All in the default VLAN have its addresses, whatever their forms say.
    place: vlan === '1' ? [vlan] : [vlan, ipRange.ipaddr, ipRange.netMask, `${ipRange.ipNum}`, dhcpPosition],
    limits: limitsOf(flowCfg),
    hours: hoursOf(business),
    canGotoExtNet,
    canGotoOtherLan,
  };
};

/** Returns the settings of a Wi-Fi or wired network that differ from `before`. */
export const changedSettings = (business: SceneBusinessItem, before: SceneBusinessItem) =>
  changedIn(settingsOf(business), settingsOf(before));

/** Whether a Wi-Fi or wired network differs from `before` in a setting that users change. */
export const isChanged = (business: SceneBusinessItem, before: SceneBusinessItem): boolean =>
  Object.keys(changedSettings(business, before)).length > 0;

/** Whether two users have changed the same setting to different values. */
export const isContested = (
  before: SceneBusinessItem,
  after: SceneBusinessItem,
  current: SceneBusinessItem,
): boolean => {
  const changedByOthers = changedSettings(current, before);
  const stillDifferent = changedSettings(after, current);
  return Object.keys(changedSettings(after, before)).some(
    (setting) => setting in changedByOthers && setting in stillDifferent,
  );
};

/**
 * Whether another user may have put another business in the place of this one. `after`: the business with this user's
 * changes.
 */
export const isReplaced = (
  before: SceneBusinessItem,
  after: SceneBusinessItem,
  current: SceneBusinessItem,
): boolean => {
  const name = nameOfBusiness(current);
  const hasKnownName = [before, after].some((business) => nameOfBusiness(business) === name);
  if (hasKnownName || hasOwnItem({ wlanId: Number(current.wireCfg.wlanId) })) return false;
  // Without these changes, the other user has only renamed it.
  const changes = changedSettings(current, before);
  if (current.workType === 'wireless') return 'password' in changes || current.vlan !== before.vlan;
  return 'place' in changes || current.ipRange.vuMac !== before.ipRange.vuMac;
};
