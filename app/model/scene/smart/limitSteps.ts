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

const addRule = (network: NetworkRecord, rule: IpFlowPolicy) =>
  atCloud(network, (groupId) => addSmartSceneIpFlow({ groupId, list: [rule] }));

const deleteRule = (network: NetworkRecord, rule: IpFlowPolicy) =>
  atCloud(network, (groupId) => deleteSmartSceneIpFlow({ groupId, list: [rule] }));

/** Whether the gateway has a rule with all values of this one. */
const hasRule = async (network: NetworkRecord, rule: IpFlowPolicy) =>
  (await readRules(network)).some((currentRule) => !Object.keys(changedIn(rule, currentRule)).length);

/** Whether two rules are versions of the same one. */
const isSameRule = (rule: IpFlowPolicy, otherRule: IpFlowPolicy) =>
  rule.comment === otherRule.comment && rule.ipStart === otherRule.ipStart;

/** Whether two rules differ only in name and addresses. */
const haveSameRates = (rule: IpFlowPolicy, otherRule: IpFlowPolicy) => {
  const { comment, ipStart, ipEnd, ...rates } = changedIn(rule, otherRule);
  return !Object.keys(rates).length;
};

/**
 * Finds the rule that a written one replaces: the cloud looks for its name, then for its first address. Two
 * networks may have the same name.
 */
const findReplacedRule = (rules: IpFlowPolicy[], { comment, ipStart }: IpFlowPolicy) =>
  rules.find((rule) => rule.comment === comment) ?? rules.find((rule) => rule.ipStart === ipStart);

type RuleChange = {
  before: IpFlowPolicy;
  after: IpFlowPolicy;
  /** The other rules before the change. */
  otherRules: IpFlowPolicy[];
  /** Returns what is left to change in the rule as the gateway has it now. */
  changesTo: (currentRule: IpFlowPolicy) => Partial<IpFlowPolicy>;
};

/** How far a rule is replaced. The step and its undo share it. */
type ReplaceProgress = {
  /** The rule was deleted and has to be added again with these values. */
  missingRule?: IpFlowPolicy;
};

/**
 * Returns the step that changes the gateway's rule for one speed limit from `before` to `after`. Does nothing if
 * another user has deleted the rule since. `changesTo`: returns what is left to change in the rule as the gateway has
 * it now. `progress`: keeps a rule that an earlier attempt has deleted and not added again yet.
 */
const replaceRuleStep = (
  network: NetworkRecord,
  { before, after, otherRules, changesTo }: RuleChange,
  progress: ReplaceProgress,
): Step => {
  /** Finds the rule as it was before, as an earlier attempt has written it, or with a name from another user. */
  const findRule = (rules: IpFlowPolicy[]) => {
    const isRenamed = (rule: IpFlowPolicy) =>
      rule.ipStart === before.ipStart && !otherRules.some((otherRule) => isSameRule(rule, otherRule));
    return (
      rules.find((rule) => isSameRule(rule, before)) ??
      rules.find((rule) => isSameRule(rule, after)) ??
      rules.find(isRenamed)
    );
  };
  /**
   * Returns the rule as it is and as it has to be, or undefined if nothing is left to change. `canOverwrite`: if the
   * new rule is written, the cloud replaces this one by it, and not the rule of another Wi-Fi or wired network with the
   * same name or address.
   */
  const readChange = async () => {
    const rules = await readRules(network);
    const currentRule = findRule(rules);
    const { missingRule } = progress;
    if (!currentRule) return missingRule && { nextRule: { ...missingRule, ...changesTo(missingRule) } };
    const changes = changesTo(currentRule);
    if (!Object.keys(changes).length) return undefined;
    const nextRule: IpFlowPolicy = { ...currentRule, ...changes };
    return { currentRule, nextRule, canOverwrite: findReplacedRule(rules, nextRule) === currentRule };
  };
  /**
   * Gives the rule its new values, in one write if the cloud then replaces the right rule. Otherwise deletes the old
   * rule and adds the new one.
   */
  const run = async () => {
    const change = await readChange();
    if (!change) return;
    const { currentRule, nextRule, canOverwrite } = change;
    if (canOverwrite) {
      await atCloud(network, (groupId) => configSmartSceneIpFlow({ groupId, list: [nextRule] }));
      return;
    }
    // With another name or address, the new rule can be added first, so that the limit never ends in between.
    const canAddFirst = !!currentRule && !isSameRule(currentRule, nextRule);
    if (currentRule && !canAddFirst) {
      progress.missingRule = nextRule;
      await deleteRule(network, currentRule);
    }
    if (!(await hasRule(network, nextRule))) await addRule(network, nextRule);
    progress.missingRule = undefined;
    if (canAddFirst) await deleteRule(network, currentRule);
  };
  return { run, isDone: async () => !(await readChange()) };
};

/**
 * Returns the step that changes the rule for one speed limit from `before` to `after`, and can undo that. What another
 * user has changed in the rule since stays, either way.
 */
const changeRuleStep = (
  network: NetworkRecord,
  before: IpFlowPolicy,
  after: IpFlowPolicy,
  otherRules: IpFlowPolicy[],
): Step => {
  /** Returns the changed fields that the gateway's rule doesn't have yet. */
  const changesTo = (currentRule: IpFlowPolicy) =>
    changedIn<Partial<IpFlowPolicy>>(changedIn(after, before), currentRule);
  /** Returns the fields that are left to change back, except those that another user has changed after this step. */
  const changesBackTo = (currentRule: IpFlowPolicy) => {
    const isAsWritten = ([name]: [string, unknown]) =>
      currentRule[name as keyof IpFlowPolicy] === after[name as keyof IpFlowPolicy];
    const changesBack = Object.entries(changedIn(before, after)).filter(isAsWritten);
    return changedIn<Partial<IpFlowPolicy>>(Object.fromEntries(changesBack), currentRule);
  };
  const progress: ReplaceProgress = {};
  return {
    ...replaceRuleStep(network, { before, after, otherRules, changesTo }, progress),
    // If another rule has the same name, this takes several writes. `undo` finds out which of them were made.
    isBegun: async () => true,
    undo: replaceRuleStep(network, { before: after, after: before, otherRules, changesTo: changesBackTo }, progress),
  };
};

/** Returns the step that adds a rule. If another user has changed it since, that stays. */
const addRuleStep = (network: NetworkRecord, rule: IpFlowPolicy): Step => {
  const isAdded = async () => (await readRules(network)).some((currentRule) => isSameRule(currentRule, rule));
  const isUnchanged = () => hasRule(network, rule);
  return {
    run: async () => (await isAdded()) || addRule(network, rule),
    isDone: isAdded,
    undo: {
      run: async () => (await isUnchanged()) && deleteRule(network, rule),
      isDone: async () => !(await isUnchanged()),
    },
  };
};

/**
 * Returns the step that deletes a rule. Undo doesn't add it again if another user has set one at its addresses.
 * `nextRules`: all rules after the change.
 */
const deleteRuleStep = (network: NetworkRecord, rule: IpFlowPolicy, nextRules: IpFlowPolicy[]): Step => {
  const isTakingItsPlace = (currentRule: IpFlowPolicy) =>
    currentRule.ipStart === rule.ipStart && !nextRules.some((nextRule) => isSameRule(nextRule, currentRule));
  const isReplaced = async () => (await readRules(network)).some(isTakingItsPlace);
  return {
    run: () => deleteRule(network, rule),
    isDone: async () => !(await hasRule(network, rule)),
    undo: { run: async () => !(await isReplaced()) && addRule(network, rule), isDone: isReplaced },
  };
};

/**
 * Returns the steps that turn the present rules for speed limits into `nextRules`. They add rules first and delete
 * rules last, so that no limit is lost if a step fails in between.
 */
const stepsBetween = (network: NetworkRecord, rules: IpFlowPolicy[], nextRules: IpFlowPolicy[]): Step[] => {
  const isIn = (list: IpFlowPolicy[], rule: IpFlowPolicy) => list.some((otherRule) => CompareTwoObj(otherRule, rule));
  const addSteps: Step[] = [];
  const changeSteps: Step[] = [];
  let endedRules = rules.filter((rule) => !isIn(nextRules, rule));
  for (const nextRule of nextRules.filter((rule) => !isIn(rules, rule))) {
    // A rule that keeps its name, its address or its rates is changed instead of replaced.
    const oldRule =
      endedRules.find((rule) => isSameRule(rule, nextRule)) ??
      findReplacedRule(endedRules, nextRule) ??
      endedRules.find((rule) => haveSameRates(rule, nextRule));
    if (oldRule) {
      endedRules = endedRules.filter((rule) => rule !== oldRule);
      const otherRules = rules.filter((rule) => rule !== oldRule);
      changeSteps.push(changeRuleStep(network, oldRule, nextRule, otherRules));
    } else {
      addSteps.push(addRuleStep(network, nextRule));
    }
  }
  return [...addSteps, ...changeSteps, ...endedRules.map((rule) => deleteRuleStep(network, rule, nextRules))];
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
