import { isRepeatIPAddress, isReserved, isValidIpAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { checkIpNum, checkSceneAliasName, checkSsid, checkWifiPassword, isWholeNumber } from '#/model/validators';
import { nameOfBusiness } from './initNewItem';
import type { FlowCfg, SceneApplicationItem, SceneBusinessItem } from './SceneWorkConfig';
import { INNER_VLAN, IPTV_NAME } from './sceneDefaults';

type Item = SceneBusinessItem | SceneApplicationItem;
type Verdict = { success: boolean; msg: string };
type Options = {
  /** The item can't be saved without addresses. */
  needSetIp?: boolean;
  /** The addresses are not checked: the user may still get others. */
  ignoresAddresses?: boolean;
  canSameVlan?: boolean;
  /** The VLANs of the Internet lines, which nothing else may use. */
  wanVlanList?: { vlanId: number | string }[];
  canSetVlan1?: boolean;
  /**
   * The business as the network has it. What the user hasn't changed of its name, password and addresses isn't checked.
   */
  oldBusiness?: SceneBusinessItem;
};

const MAX_RATE_MBPS = 10000;
/** The devices use the numbers above it themselves. */
export const LAST_VLAN = 4090;

const noProblem: Verdict = { success: true, msg: '' };
const problemWith = (msg: string): Verdict => ({ success: false, msg });
const problemOf = (key: string, params?: object) => problemWith(I18n.t(`sceneConfig.${key}`, params));

const isBusiness = (item: Item): item is SceneBusinessItem => 'workType' in item;
const vlanOf = (item: Item) => ('vlan' in item ? `${item.vlan}` : undefined);
const rangeOf = (item: Item) => ('ipRange' in item ? item.ipRange : undefined);

/** Checks the guarantees of an item in the mode "per_ip", else its limits. */
export const checkFlowCfg = ({ isLimit, mode, ...rates }: FlowCfg): Verdict => {
  if (!isLimit) return noProblem;
  const rateTexts = mode === 'per_ip' ? [rates.downRateG, rates.upRateG] : [rates.downRate, rates.upRate];
  const isLegal = rateTexts.every((rate) => isWholeNumber(`${rate}`, 1, MAX_RATE_MBPS));
  return isLegal ? noProblem : problemOf('flowRateError', { max: MAX_RATE_MBPS });
};

/** Checks the name and the password of a Wi-Fi. `otherItems`: those with which it may not share its name. */
const checkWifi = ({ wireCfg }: SceneBusinessItem, otherItems: Item[], oldBusiness?: SceneBusinessItem): Verdict => {
  const { ssidName, ssidPassword } = wireCfg;
  const isRenamed = ssidName !== oldBusiness?.wireCfg.ssidName;
  const hasNewPassword = ssidPassword !== oldBusiness?.wireCfg.ssidPassword;
  if (isRenamed && !checkSsid(ssidName)) return problemOf('SsidNameMsgTip');
  if (ssidPassword && hasNewPassword && !checkWifiPassword(ssidPassword)) return problemOf('SsidNameMsgError');
  const isTaken = otherItems.some(
    (item) => isBusiness(item) && item.workType === 'wireless' && item.wireCfg.ssidName.trim() === ssidName.trim(),
  );
  return isRenamed && isTaken ? problemOf('sameSsidName') : noProblem;
};

/** Whether a business keeps its VLAN and addresses. Then these aren't checked: the user didn't enter them. */
export const keepsAddresses = ({ vlan, ipRange }: SceneBusinessItem, oldBusiness?: SceneBusinessItem): boolean =>
  oldBusiness?.vlan === vlan &&
  (['ipaddr', 'netMask', 'ipNum'] as const).every((name) => `${oldBusiness.ipRange[name]}` === `${ipRange[name]}`);

/** Checks the addresses of a business. `isNeeded`: it can't be saved without any. */
const checkRange = ({ ipRange, vlan }: SceneBusinessItem, otherItems: Item[], isNeeded?: boolean): Verdict => {
  // The default VLAN has its own addresses, whatever the form holds.
  if (`${vlan}` === '1') return noProblem;
  const { ipaddr, ipNum, netMask } = ipRange;
  if ((isNeeded || ipaddr) && !isValidIpAddress(ipaddr)) return problemOf('ipNotLegal');
  if (isReserved(ipaddr, netMask)) return problemWith(I18n.t('createNet.IPCannotBeNetAddr'));
  if ((isNeeded || ipNum) && !checkIpNum(ipNum, netMask)) return problemOf('inputLegalIpNum');
  const overlap = otherItems.find((item) => {
    const otherRange = rangeOf(item);
    if (!otherRange || vlanOf(item) === `${vlan}`) return false;
    return isRepeatIPAddress(ipaddr, netMask, otherRange.ipaddr, otherRange.netMask);
  });
  return overlap ? problemOf('ipIsRepeated', { networkNameEn: nameOfBusiness(overlap) }) : noProblem;
};

/** Checks the number of an item's VLAN. Television has one, too. */
const checkVlan = (item: Item, otherItems: Item[], options: Options): Verdict => {
  const { canSameVlan, wanVlanList = [], canSetVlan1, oldBusiness } = options;
  const vlan = vlanOf(item);
  if (vlan === undefined) return noProblem;
  const isDefault = vlan === '1';
  const isShared = !isDefault && otherItems.some((other) => vlanOf(other) === vlan);
  if (isShared && !canSameVlan) return problemOf('existVlanTip');
  const isLegal = oldBusiness?.vlan === vlan || isWholeNumber(vlan, canSetVlan1 ? 1 : 2, LAST_VLAN);
  if (!isLegal) return problemOf('inputLegalVlan');
  // The devices also use this number for the default network.
  if (Number(vlan) === INNER_VLAN) return problemOf('innerVlan', { vlan });
  const isOfInternetLine = !isDefault && wanVlanList.some(({ vlanId }) => `${vlanId}` === vlan);
  return isOfInternetLine ? problemOf('vlanUsedByWan', { vlan }) : noProblem;
};

/**
 * Checks the user's settings for a Wi-Fi, a wired network or an application (`item`): name, VLAN, password, speed limit
 * and addresses. Returns the first problem, or success. An item that is switched off has no problem. `otherItems`: the
 * items that are switched on beside it, and must not have the same VLAN, name or addresses.
 */
export const checkItemParams = (item: Item, otherItems: Item[], options: Options = { needSetIp: true }): Verdict => {
  const { needSetIp, ignoresAddresses, oldBusiness } = options;
  if (!item.isOpen) return noProblem;
  if (!item.workName) return problemOf('emputyName');
  if (!checkSceneAliasName(item.workName)) return problemOf('longWorkName');
  const vlanVerdict = checkVlan(item, otherItems, options);
  if (!vlanVerdict.success || !isBusiness(item)) return vlanVerdict;
  // Television is identified by this name.
  if (item.workType === 'lineNet' && item.workName === IPTV_NAME) {
    return problemWith(I18n.t('NetSceneSmart.nameOfTelevision', { name: IPTV_NAME }));
  }

  if (item.workType === 'wireless') {
    const wifiVerdict = checkWifi(item, otherItems, oldBusiness);
    if (!wifiVerdict.success) return wifiVerdict;
  }
  const flowVerdict = checkFlowCfg(item.flowCfg);
  if (!flowVerdict.success || ignoresAddresses || keepsAddresses(item, oldBusiness)) return flowVerdict;
  return checkRange(item, otherItems, needSetIp);
};

/** Returns the VLANs that the configuration uses, beside the default one. */
export const cacuVlanList = (
  wireless: SceneBusinessItem[],
  wired: SceneBusinessItem[],
  applications: SceneApplicationItem[],
): number[] => {
  const isUsed = ({ enable, isOpen }: Item) => enable && isOpen;
  const businesses = [...wireless, ...wired].filter((item) => isUsed(item) && `${item.vlan}` !== '1');
  const television = applications.flatMap((item) => (item.key === 'iptv' && isUsed(item) ? [item] : []));
  return [...businesses, ...television].map(({ vlan }) => Number.parseInt(vlan, 10));
};
