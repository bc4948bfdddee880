import { Refused } from '#/core/changes/ensureSuccess';
import type { ChangeProgress } from '#/core/changes/runSteps';
import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { comparedValuesOf, listsAfter, listsOf, type PlanLists, withLists } from './planLists';
import type { SceneChange, SceneView } from './SceneChange';
import type { SceneDeviceConfig, SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';

// A plan is one call to the cloud, so it arrives whole or not at all. If the answer is lost, the next attempt learns
// from the cloud's number of plans whether it has arrived, and works out its own plan as if the earlier one had never
// been sent.

type Configuration = SceneChange['current'];

/** An attempt of a page to set a network up. */
export type SceneAttempt = SceneView & {
  /** What the devices had before. */
  oldConfiguration?: Configuration;
  sentConfigs?: SceneDeviceConfig[];
  /** How far the settings by address have followed their networks. */
  progress?: ChangeProgress;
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
 */
const withoutAttempt = (
  current: Configuration,
  oldConfiguration: Configuration,
  sentConfigs: SceneDeviceConfig[],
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

  const usedVlans = [...lists.switchPorts, ...lists.televisionPoints].map(({ vlanId }) => vlanId);
  const isDeletedVlanUsed = currentLists.vlans.some(
    ({ vlanId }) => usedVlans.includes(vlanId) && !lists.vlans.some((vlan) => vlan.vlanId === vlanId),
  );
  if (!isNew && (isChangedByOthers || isDeletedVlanUsed)) throw new Error(I18n.t('NetSceneSmart.networkChanged'));
  return withLists(current, lists);
};

/**
 * Returns the network's configuration without this page's earlier attempts, so that the next one can be worked out like
 * the first. Drops attempts that never arrived. Throws if others have changed or use the same settings. A new network
 * (`isNew`) isn't checked for that.
 */
export const withoutAttempts = (current: Configuration, attempts: SceneAttempt[], isNew = false): Configuration => {
  let configuration = current;
  for (const attempt of attempts.toReversed()) {
    const { oldConfiguration, sentConfigs } = attempt;
    const hasArrived = oldConfiguration && sentConfigs && oldConfiguration.runs !== current.runs;
    if (hasArrived) configuration = withoutAttempt(configuration, oldConfiguration, sentConfigs, isNew);
    else attempts.splice(attempts.indexOf(attempt), 1);
  }
  return configuration;
};
