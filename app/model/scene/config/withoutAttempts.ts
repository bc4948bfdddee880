import { Refused, Unanswered } from '#/core/changes/ensureSuccess';
import type { ChangeProgress } from '#/core/changes/runSteps';
import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { PlanConflict } from './meanwhile';
import { comparedValuesOf, listsAfter, listsOf, type PlanLists, withLists } from './planLists';
import { haveSame, type SceneChange, type SceneView } from './SceneChange';
import type { SceneDeviceConfig, SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import type { SentNetworks } from './sentNetworks';

// A plan is one call to the cloud, so it arrives whole or not at all. If the answer is lost, the next attempt finds out
// whether it has arrived, and works out its own plan as if the earlier one had never been sent.

type Configuration = SceneChange['current'];

/** A plan that the cloud has taken. */
export type TakenPlan = {
  /** How long the devices will take. */
  seconds?: number;
  sceneType?: string;
  /** The Wi-Fis and wired networks that the devices get. */
  networks: SentNetworks;
  /** Adapts settings that name addresses or Wi-Fis. */
  follow: () => Promise<void>;
};

/** An attempt of a page to set a network up. */
export type SceneAttempt = SceneView & {
  /** What the devices had before. */
  oldConfiguration?: Configuration;
  sentConfigs?: SceneDeviceConfig[];
  /** The cloud didn't have it soon after it was sent. It may still have come later. */
  isMissing?: boolean;
  /** How far the settings by address have followed their networks. */
  progress?: ChangeProgress;
  /** Lets them follow. */
  follow?: () => Promise<void>;
  /** Set once the cloud has confirmed the attempt. `plan`: as the page had it. */
  taken?: TakenPlan & { plan: SceneView };
};

/**
 * Returns the last attempt if the cloud has taken it, and the plan is still the same. Then only what follows it is left
 * to do.
 */
export const findTakenPlan = (attempts: SceneAttempt[], plan: SceneView): TakenPlan | undefined => {
  const { taken } = attempts.at(-1) ?? {};
  const isSame = haveSame(
    taken?.plan,
    plan,
    ...(['wirelessList', 'lineNetList', 'applicationList', 'loqDevList', 'vuPortSelected'] as const),
  );
  return isSame ? taken : undefined;
};

/** Adds an attempt to `attempts` and sends it. Removes it again if the cloud refuses it. */
export const sendAttempt = async <T>(
  attempts: SceneAttempt[],
  attempt: SceneAttempt,
  send: () => Promise<T>,
): Promise<T> => {
  attempts.push(attempt);
  try {
    return await send();
  } catch (error) {
    if (error instanceof Refused) attempts.pop();
    attempt.isMissing = !(error instanceof Unanswered);
    throw error;
  }
};

/** Three versions of one list of a plan. */
type Versions<Row> = { formerRows: Row[]; sentRows: Row[]; currentRows: Row[] };

/**
 * Returns rows that another user has changed since an attempt, as the next attempt can take them, or undefined if it
 * can't.
 */
type Settle<Row> = (former: Row[], sent: Row[], current: Row[]) => Row[] | undefined;

/**
 * Returns a Wi-Fi that another user has changed since an attempt. What he has left as it was sent is as before the
 * attempt, so that the next one conflicts only with his changes.
 */
const withoutSentSettings: Settle<SceneSsidReq> = ([former], [sent], [current]) => {
  if (!former || !sent || !current) return current ? [current] : [];
  const { ssidName, password, isOpen, vlanId, tmngt } = former;
  const formerSettings = [{ ssidName }, { password, isOpen }, { vlanId }, { tmngt }];
  const [, ...sentValues] = comparedValuesOf.wifis(sent);
  const [, ...currentValues] = comparedValuesOf.wifis(current);
  const isAsSent = (_: unknown, index: number) => CompareTwoObj([currentValues[index]], [sentValues[index]]);
  return [Object.assign({}, current, ...formerSettings.filter(isAsSent))];
};

/** Settles a VLAN that another user has only renamed with its Wi-Fi. */
const withNewName =
  (currentSsids: SceneSsidReq[]): Settle<SceneVlanDhcpConf> =>
  (formerVlans, [sent], [current]) => {
    if (!sent || !current || !currentSsids.some(({ vlanId }) => vlanId === current.vlanId)) return undefined;
    const { desc } = current;
    const isOnlyRenamed = CompareTwoObj(comparedValuesOf.vlans({ ...sent, desc }), comparedValuesOf.vlans(current));
    return isOnlyRenamed ? formerVlans.map((vlan): SceneVlanDhcpConf => ({ ...vlan, desc })) : undefined;
  };

/**
 * Returns the rows of one list without what an earlier attempt to set the network up has changed there. All other rows
 * are as they are now. Returns with `isChangedByOthers` whether another user has changed one of the same rows since.
 * `valuesOf`: returns what identifies a row, followed by its values. `settle`: settles another
 * user's changes if it can.
 */
const withoutChanges = <Row>(
  valuesOf: (row: Row) => unknown[],
  { formerRows, sentRows, currentRows }: Versions<Row>,
  settle?: Settle<Row>,
) => {
  const idOf = (row: Row) => valuesOf(row)[0];
  const areSame = (rows: Row[], otherRows: Row[]) => CompareTwoObj(rows.map(valuesOf), otherRows.map(valuesOf));
  let isChangedByOthers = false;
  const rows = [...new Set([...formerRows, ...currentRows, ...sentRows].map(idOf))].flatMap((id) => {
    const hasId = (row: Row) => idOf(row) === id;
    const [former, sent, current] = [formerRows.filter(hasId), sentRows.filter(hasId), currentRows.filter(hasId)];
    const isChangedByAttempt = !areSame(sent, former);
    if (!isChangedByAttempt) return current;
    if (areSame(current, sent) || areSame(current, former)) return former;
    const settledRows = settle?.(former, sent, current);
    isChangedByOthers ||= !settledRows;
    return settledRows ?? former;
  });
  return { rows, isChangedByOthers };
};

/**
 * Returns the VLANs of `lists` with those that its Wi-Fis still need, and without those that another user's change of a
 * Wi-Fi has left without use.
 */
const withVlansOfWifis = (lists: PlanLists, formerLists: PlanLists, currentLists: PlanLists): PlanLists['vlans'] => {
  const isIn = (rows: { vlanId?: number }[], { vlanId }: SceneVlanDhcpConf) =>
    rows.some((row) => row.vlanId === vlanId);
  const neededVlans = currentLists.vlans.filter((vlan) => isIn(lists.wifis, vlan) && !isIn(lists.vlans, vlan));
  const isLeft = (vlan: SceneVlanDhcpConf) =>
    isIn(formerLists.wifis, vlan) && !isIn(lists.wifis, vlan) && !isIn(currentLists.vlans, vlan);
  return [...lists.vlans.filter((vlan) => !isLeft(vlan)), ...neededVlans];
};

/**
 * Returns the network's settings as they would be if an earlier attempt to change them had never been sent. Throws if
 * another user has changed the same settings since, or uses them. A new network (`isNew`) isn't checked for that.
 * `oldConfiguration`: the settings before the attempt. `sentConfigs`: what the attempt has sent.
 * `plannedNames`: the names of its Wi-Fis on the page.
 */
const withoutAttempt = (
  current: Configuration,
  oldConfiguration: Configuration,
  sentConfigs: SceneDeviceConfig[],
  plannedNames: string[],
  isNew: boolean,
): Configuration => {
  const currentLists = listsOf(current);
  const formerLists = listsOf(oldConfiguration);
  const sentLists = listsAfter(formerLists, sentConfigs);
  const settlers: { [K in keyof PlanLists]?: Settle<PlanLists[K][number]> } = isNew
    ? {}
    : { wifis: withoutSentSettings, vlans: withNewName(currentLists.wifis) };
  let isChangedByOthers = false;
  const undo = <Kind extends keyof PlanLists>(kind: Kind) => {
    const valuesOf = comparedValuesOf[kind] as (row: unknown) => unknown[];
    const versions = { formerRows: formerLists[kind], sentRows: sentLists[kind], currentRows: currentLists[kind] };
    const result = withoutChanges<unknown>(valuesOf, versions, settlers[kind] as Settle<unknown> | undefined);
    isChangedByOthers ||= result.isChangedByOthers;
    return [kind, result.rows];
  };
  const kinds = Object.keys(comparedValuesOf) as (keyof PlanLists)[];
  const lists = Object.fromEntries(kinds.map(undo)) as PlanLists;
  if (!isNew) lists.vlans = withVlansOfWifis(lists, formerLists, currentLists);

  // The attempt may have switched limits on as a whole. Those that another user has set since still need that.
  const idOf = (limit: PlanLists['limits'][number]) => comparedValuesOf.limits(limit)[0];
  const formerLimits = formerLists.limits.map(idOf);
  if (!lists.limits.every((limit) => formerLimits.includes(idOf(limit)))) lists.bandwidth = currentLists.bandwidth;

  // A new Wi-Fi would be added a second time if another user has only renamed it.
  const isRenamedByOthers = sentLists.wifis.some((ssid) => {
    const hasNumber = ({ wlanId }: SceneSsidReq) => wlanId === ssid.wlanId;
    const currentSsid = currentLists.wifis.find(hasNumber);
    const isPlanned = plannedNames.includes(ssid.ssidName) && !formerLists.wifis.some(hasNumber);
    if (!isPlanned || !currentSsid || currentSsid.ssidName === ssid.ssidName) return false;
    const { ssidName } = ssid;
    return CompareTwoObj(comparedValuesOf.wifis({ ...currentSsid, ssidName }), comparedValuesOf.wifis(ssid));
  });

  const usedVlans = [...lists.switchPorts, ...lists.televisionPoints].map(({ vlanId }) => vlanId);
  const isDeletedVlanUsed = currentLists.vlans.some(
    ({ vlanId }) => usedVlans.includes(vlanId) && !lists.vlans.some((vlan) => vlan.vlanId === vlanId),
  );
  if (!isNew && (isChangedByOthers || isRenamedByOthers || isDeletedVlanUsed)) {
    throw new PlanConflict(I18n.t('NetSceneSmart.networkChanged'));
  }
  return withLists(current, lists);
};

/**
 * Whether an attempt has arrived. The cloud only counts the plans of all users, but a plan gives each new VLAN a random
 * MAC, by which it can be recognised.
 */
const hasArrived = ({ oldConfiguration, sentConfigs, isMissing }: SceneAttempt, current: Configuration): boolean => {
  if (!oldConfiguration || !sentConfigs || oldConfiguration.runs === current.runs) return false;
  const findIn = (vlans: SceneVlanDhcpConf[], { vlanId }: SceneVlanDhcpConf) =>
    vlans.find((vlan) => `${vlan.vlanId}` === `${vlanId}`);
  const newVlans = sentConfigs
    .flatMap(({ vlanDhcpConfReqs = [] }) => vlanDhcpConfReqs)
    .filter((vlan) => !findIn(oldConfiguration.vlans, vlan));
  const areOwn = newVlans.flatMap((vlan) => {
    const currentMac = findIn(current.vlans, vlan)?.vuxLanMac;
    return currentMac && vlan.vuxLanMac ? currentMac === vlan.vuxLanMac : [];
  });
  return areOwn.length ? areOwn.includes(true) : !isMissing;
};

/**
 * Returns the network's configuration without this page's earlier attempts, so that the next one can be worked out like
 * the first. Drops attempts that never arrived. Throws a `PlanConflict` if others have changed or use the same settings:
 * the attempts then count as made, and the page goes on from there. A new network (`isNew`) isn't checked for that.
 */
export const withoutAttempts = (current: Configuration, attempts: SceneAttempt[], isNew = false): Configuration => {
  let configuration = current;
  // What was read after the attempt: the next one may have replaced its VLANs.
  let laterConfiguration = current;
  for (const attempt of attempts.toReversed()) {
    const { oldConfiguration, sentConfigs } = attempt;
    const isThere = hasArrived(attempt, laterConfiguration);
    laterConfiguration = oldConfiguration ?? laterConfiguration;
    if (!oldConfiguration || !sentConfigs || !isThere) {
      attempts.splice(attempts.indexOf(attempt), 1);
      continue;
    }
    try {
      const plannedNames = attempt.wirelessList.map(({ wireCfg }) => wireCfg.ssidName);
      configuration = withoutAttempt(configuration, oldConfiguration, sentConfigs, plannedNames, isNew);
    } catch (error) {
      if (error instanceof PlanConflict) Object.assign(error, { current, arrivedPlan: attempts.at(-1) });
      attempts.splice(0);
      throw error;
    }
  }
  return configuration;
};
