import { isRepeatIPAddress, isReserved, isValidIpAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { checkIpNum, checkSceneAliasName, checkSsid, checkWifiPassword, isWholeNumber } from '#/model/validators';
import type { FlowCfg, SceneApplicationItem, SceneBusinessItem } from './SceneWorkConfig';
import { INNER_VLAN, IPTV_NAME } from './sceneDefaults';

type Item = SceneBusinessItem | SceneApplicationItem;
type Verdict = { success: boolean; msg: string };
type Options = {
  needSetIp?: boolean;
  canSameVlan?: boolean;
  wanVlanList?: { vlanId: number | string }[];
  canSetVlan1?: boolean;
  /** The business as the network has it. What the user hasn't changed of its name, password and addresses isn't checked. */
  oldBusiness?: SceneBusinessItem;
};

const MAX_RATE_MBPS = 10000;
/** The devices use the numbers above it themselves. */
export const LAST_VLAN = 4090;

const fine: Verdict = { success: true, msg: '' };
const refusal = (msg: string): Verdict => ({ success: false, msg });
const refused = (key: string, params?: object) => refusal(I18n.t(`sceneConfig.${key}`, params));

const isBusiness = (item: Item): item is SceneBusinessItem => 'workType' in item;
const vlanOf = (item: Item) => ('vlan' in item ? `${item.vlan}` : undefined);
const rangeOf = (item: Item) => ('ipRange' in item ? item.ipRange : undefined);

/** Checks the guarantees of an item in the mode "per_ip", else its limits. */
export const checkFlowCfg = ({ isLimit, mode, ...rates }: FlowCfg): Verdict => {
  if (!isLimit) return fine;
  const wanted = mode === 'per_ip' ? [rates.downRateG, rates.upRateG] : [rates.downRate, rates.upRate];
  const isLegal = wanted.every((rate) => isWholeNumber(`${rate}`, 1, MAX_RATE_MBPS));
  return isLegal ? fine : refused('flowRateError', { max: MAX_RATE_MBPS });
};

const checkWifi = ({ wireCfg }: SceneBusinessItem, others: Item[], oldBusiness?: SceneBusinessItem): Verdict => {
  const { ssidName, ssidPassword } = wireCfg;
  const isRenamed = ssidName !== oldBusiness?.wireCfg.ssidName;
  const hasNewPassword = ssidPassword !== oldBusiness?.wireCfg.ssidPassword;
  if (isRenamed && !checkSsid(ssidName)) return refused('SsidNameMsgTip');
  if (ssidPassword && hasNewPassword && !checkWifiPassword(ssidPassword)) return refused('SsidNameMsgError');
  const isTaken = others.some(
    (other) => isBusiness(other) && other.workType === 'wireless' && other.wireCfg.ssidName.trim() === ssidName.trim(),
  );
  return isRenamed && isTaken ? refused('sameSsidName') : fine;
};

/** Whether a business keeps its VLAN and addresses. Then these aren't checked: the user didn't enter them. */
export const keepsAddresses = ({ vlan, ipRange }: SceneBusinessItem, oldBusiness?: SceneBusinessItem): boolean =>
  oldBusiness?.vlan === vlan &&
  (['ipaddr', 'netMask', 'ipNum'] as const).every((name) => `${oldBusiness.ipRange[name]}` === `${ipRange[name]}`);

const checkRange = ({ ipRange, vlan }: SceneBusinessItem, others: Item[], isNeeded?: boolean): Verdict => {
  // The default VLAN has its own addresses, whatever the form holds.
  if (`${vlan}` === '1') return fine;
  const { ipaddr, ipNum, netMask } = ipRange;
  if ((isNeeded || ipaddr) && !isValidIpAddress(ipaddr)) return refused('ipNotLegal');
  if (isReserved(ipaddr, netMask)) return refusal(I18n.t('createNet.IPCannotBeNetAddr'));
  if ((isNeeded || ipNum) && !checkIpNum(ipNum, netMask)) return refused('inputLegalIpNum');
  const clash = others.find((other) => {
    const range = rangeOf(other);
    return range && vlanOf(other) !== `${vlan}` && isRepeatIPAddress(ipaddr, netMask, range.ipaddr, range.netMask);
  });
  return clash ? refused('ipIsRepeated', { networkNameEn: clash.workName }) : fine;
};

/** Whether an item can be saved beside the others that are switched on. */
export const checkItemParams = (item: Item, others: Item[], options: Options = { needSetIp: true }): Verdict => {
  const { needSetIp, canSameVlan, wanVlanList = [], canSetVlan1, oldBusiness } = options;
  if (!item.isOpen) return fine;
  if (!item.workName) return refused('emputyName');
  if (!checkSceneAliasName(item.workName)) return refused('longWorkName');

  const vlan = vlanOf(item);
  if (vlan !== undefined) {
    const isOwn = vlan !== '1';
    if (isOwn && !canSameVlan && others.some((other) => vlanOf(other) === vlan)) return refused('existVlanTip');
    const isLegal = oldBusiness?.vlan === vlan || isWholeNumber(vlan, canSetVlan1 ? 1 : 2, LAST_VLAN);
    if (!isLegal) return refused('inputLegalVlan');
    // The devices also use this number for the default network.
    if (Number(vlan) === INNER_VLAN) return refused('innerVlan', { vlan });
    if (isOwn && wanVlanList.some(({ vlanId }) => `${vlanId}` === vlan)) return refused('vlanUsedByWan', { vlan });
  }
  if (!isBusiness(item)) return fine;
  // Television is identified by this name.
  if (item.workType === 'lineNet' && item.workName === IPTV_NAME) {
    return refusal(I18n.t('NetSceneSmart.nameOfTelevision', { name: IPTV_NAME }));
  }
  for (const check of [
    () => (item.workType === 'wireless' ? checkWifi(item, others, oldBusiness) : fine),
    () => checkFlowCfg(item.flowCfg),
    () => (keepsAddresses(item, oldBusiness) ? fine : checkRange(item, others, needSetIp)),
  ]) {
    const verdict = check();
    if (!verdict.success) return verdict;
  }
  return fine;
};

/** The VLANs that the configuration uses, beside the default one. */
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
