import type { Step } from '#/core/changes/runSteps';
import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { atCloud } from '#/model/cloud/atCloud';
import { readPatiently } from '#/model/cloud/omittedLists';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { entriesOf, lineNumber } from '#/model/wan/lineEntries';
import { demandList } from '#/services/cloud/cloudCall';
import { getGwPortStatus } from '#/services/cloud/sceneProbe';
import {
  addSmartSceneIpFlow,
  configSmartSceneGlobalFlow,
  configSmartSceneIpFlow,
  deleteSmartSceneGlobalFlow,
  deleteSmartSceneIpFlow,
  type GlobalFlowPort,
  getSmartSceneAllFlowConfig,
  type IpFlowPolicy,
} from '#/services/cloud/smartSceneFlow';
import { isLedByRouter } from '../config/getNetworkType';
import { type NetworkAddresses, withLimitMoved, withoutLimits } from '../needs/limitRules';
import { type LimitChange, type LimitedBusiness, limitsAfter } from '../needs/limitsAfter';
import { readIfPlanned } from './asking';

// The steps that write speed limits. A limit is a rule of the gateway, with the name of a business and its addresses.

const DEFAULT_BANDWIDTH_KBPS = 1000000;

/**
 * Returns the bandwidth of every Internet line of the gateway. A line for which none is set gets that of the first one.
 */
const readLineBandwidths = async (network: NetworkRecord, currentLines: GlobalFlowPort[]) => {
  const sn = gatewaySnOf(network);
  const { data } = await atCloud(network, () => getGwPortStatus(sn));
  const hasRouter = isLedByRouter(network);
  const ports = demandList(data?.data).filter(({ type }) => type.toUpperCase() === 'WAN');
  const names = ports.map(({ alias }, index) => (hasRouter ? alias : `br-wan${lineNumber(index)}`));
  const { downwidth = DEFAULT_BANDWIDTH_KBPS, upwidth = DEFAULT_BANDWIDTH_KBPS } = currentLines[0] ?? {};
  const newLine = (portName: string): GlobalFlowPort => ({ sn, portName, isEnable: true, downwidth, upwidth });
  return entriesOf(names, currentLines, ({ portName }) => portName, newLine).map(
    (line, index): GlobalFlowPort => ({
      ...line,
      sn,
      portName: names[index] ?? line.portName,
      isEnable: true,
    }),
  );
};

/**
 * Returns the step that switches the project's speed limits on as a whole. It sets the bandwidth of every Internet
 * line, because limits apply only to lines that have one.
 */
const enableLimitsStep = async (network: NetworkRecord, currentLines: GlobalFlowPort[]): Promise<Step> => {
  const list = await readLineBandwidths(network, currentLines);
  const readLimitedLines = async () => {
    const { globalList = [] } = await atCloud(network, getSmartSceneAllFlowConfig);
    return globalList.filter(({ isEnable }) => isEnable).map(({ portName }) => portName);
  };
  const disableStep: Step = {
    run: () => atCloud(network, (groupId) => deleteSmartSceneGlobalFlow({ groupId, list })),
    isDone: async () => !(await readLimitedLines()).length,
  };
  return {
    run: () => atCloud(network, (groupId) => configSmartSceneGlobalFlow({ groupId, list })),
    isDone: async () => {
      const limitedLines = await readLimitedLines();
      return list.every(({ portName }) => limitedLines.includes(portName));
    },
    // If limits were off before, undo switches them off again. Otherwise the stored limits of other Wi-Fis and wired
    // networks would go on applying.
    undo: currentLines.some(({ isEnable }) => isEnable) ? undefined : disableStep,
  };
};

const readRules = async (network: NetworkRecord) =>
  (await atCloud(network, getSmartSceneAllFlowConfig)).flowIpPolicyList ?? [];

/** Whether the gateway has a rule with all values of this one. */
const hasRule = async (network: NetworkRecord, rule: IpFlowPolicy) =>
  (await readRules(network)).some((currentRule) => !Object.keys(changedIn(rule, currentRule)).length);

const addStep = (network: NetworkRecord, rule: IpFlowPolicy): Step => ({
  run: () => atCloud(network, (groupId) => addSmartSceneIpFlow({ groupId, list: [rule] })),
  isDone: () => hasRule(network, rule),
});

const deleteStep = (network: NetworkRecord, rule: IpFlowPolicy): Step => ({
  run: () => atCloud(network, (groupId) => deleteSmartSceneIpFlow({ groupId, list: [rule] })),
  isDone: async () => !(await hasRule(network, rule)),
});

const overwriteStep = (network: NetworkRecord, rule: IpFlowPolicy): Step => ({
  run: () => atCloud(network, (groupId) => configSmartSceneIpFlow({ groupId, list: [rule] })),
  isDone: () => hasRule(network, rule),
});

/**
 * Whether the cloud overwrites `oldRule` when it gets `newRule`, and the other way round: it looks for a rule with the
 * same name, then for one with the same first address. Two networks may have the same name.
 */
const overwriteEachOther = (oldRule: IpFlowPolicy, newRule: IpFlowPolicy, allRules: IpFlowPolicy[]) => {
  const isAlike = (rule: IpFlowPolicy, otherRule: IpFlowPolicy) =>
    rule.comment === otherRule.comment || rule.ipStart === otherRule.ipStart;
  const otherRules = allRules.filter((rule) => rule !== oldRule && rule !== newRule);
  return isAlike(oldRule, newRule) && !otherRules.some((rule) => isAlike(rule, oldRule) || isAlike(rule, newRule));
};

/**
 * Returns the steps that turn the present rules for speed limits into `nextRules`. A rule that only changes is
 * overwritten, so that its limit never ends in between.
 */
const stepsBetween = (network: NetworkRecord, rules: IpFlowPolicy[], nextRules: IpFlowPolicy[]): Step[] => {
  const isIn = (list: IpFlowPolicy[], rule: IpFlowPolicy) => list.some((otherRule) => CompareTwoObj(otherRule, rule));
  const newRules = nextRules.filter((rule) => !isIn(rules, rule));
  const oldRules = rules.filter((rule) => !isIn(nextRules, rule));
  const steps: Step[] = [];
  for (const newRule of newRules) {
    const oldRule = oldRules.find((rule) => overwriteEachOther(rule, newRule, [...rules, ...nextRules]));
    if (oldRule) {
      oldRules.splice(oldRules.indexOf(oldRule), 1);
      steps.push({ ...overwriteStep(network, newRule), undo: overwriteStep(network, oldRule) });
    } else {
      steps.push({ ...addStep(network, newRule), undo: deleteStep(network, newRule) });
    }
  }
  // Rules that aren't overwritten are deleted first: the cloud knows a rule by its name and first address, and a new one
  // may have the same.
  return [...oldRules.map((rule) => ({ ...deleteStep(network, rule), undo: addStep(network, rule) })), ...steps];
};

/**
 * Returns the steps that adapt the project's speed limits when Wi-Fis, wired networks or their VLANs change. If the
 * user sets a limit, the first step switches limits on as a whole.
 */
export const changeLimitsSteps = async (network: NetworkRecord, change: LimitChange): Promise<Step[]> => {
  const hasLimit = (business?: LimitedBusiness) => !!business?.flowCfg?.isLimit;
  const isLimited = change.pairs.some(({ oldBusiness, newBusiness }) => hasLimit(oldBusiness) || hasLimit(newBusiness));
  const read = () => atCloud(network, getSmartSceneAllFlowConfig);
  const config = await (isLimited
    ? readPatiently(read, ({ flowIpPolicyList }) => flowIpPolicyList)
    : readIfPlanned(network, read));
  const rules = config?.flowIpPolicyList ?? [];
  const steps = stepsBetween(network, rules, limitsAfter(rules, change));

  // Limits may be switched off as a whole while the gateway keeps its rules. Setting the same limit again then changes
  // no rule, but has to switch them on.
  const setsLimit = change.pairs.some(
    ({ oldBusiness, newBusiness }) =>
      hasLimit(newBusiness) && newBusiness?.flowCfg?.enable && (steps.length > 0 || !hasLimit(oldBusiness)),
  );
  return setsLimit ? [await enableLimitsStep(network, config?.globalList ?? []), ...steps] : steps;
};

/** Returns the steps that move the limits of a network to other addresses, or delete them if there are none. */
export const moveLimitsSteps = async (
  network: NetworkRecord,
  oldSubnet: NetworkAddresses,
  newSubnet?: NetworkAddresses,
): Promise<Step[]> => {
  const rules = (await readIfPlanned(network, () => readRules(network))) ?? [];
  const nextRules = newSubnet ? withLimitMoved(rules, oldSubnet, newSubnet) : withoutLimits(rules, oldSubnet);
  return stepsBetween(network, rules, nextRules);
};
