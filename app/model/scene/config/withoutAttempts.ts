import { Refused } from '#/core/changes/ensureSuccess';
import type { ChangeProgress } from '#/core/changes/runSteps';
import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { comparedValuesOf, listsAfter, listsOf, type PlanLists, withLists } from './planLists';
import type { SceneChange, SceneView } from './SceneChange';
import type { SceneDeviceConfig } from './SceneCloudConfig';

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
 * Returns the rows of one list without what an earlier attempt to set the network up has changed there. All other rows
 * are as they are now. Returns with `isChangedByOthers` whether another user has changed one of the same rows since.
 * `valuesOf`: returns what identifies a row, followed by its values.
 */
const withoutChanges = <Row>(
  valuesOf: (row: Row) => unknown[],
  { formerRows, sentRows, currentRows }: Versions<Row>,
) => {
  const idOf = (row: Row) => valuesOf(row)[0];
  const areSame = (rows: Row[], otherRows: Row[]) => CompareTwoObj(rows.map(valuesOf), otherRows.map(valuesOf));
  let isChangedByOthers = false;
  const rows = [...new Set([...formerRows, ...currentRows, ...sentRows].map(idOf))].flatMap((id) => {
    const hasId = (row: Row) => idOf(row) === id;
    const [former, sent, current] = [formerRows.filter(hasId), sentRows.filter(hasId), currentRows.filter(hasId)];
    const isChangedByAttempt = !areSame(sent, former);
    if (!isChangedByAttempt) return current;
    if (!areSame(current, sent)) isChangedByOthers = true;
    return former;
  });
  return { rows, isChangedByOthers };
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
  let isChangedByOthers = false;
  const undo = <Kind extends keyof PlanLists>(kind: Kind) => {
    const valuesOf = comparedValuesOf[kind] as (row: unknown) => unknown[];
    const versions = { formerRows: formerLists[kind], sentRows: sentLists[kind], currentRows: currentLists[kind] };
    const result = withoutChanges<unknown>(valuesOf, versions);
    isChangedByOthers ||= result.isChangedByOthers;
    return [kind, result.rows];
  };
  const kinds = Object.keys(comparedValuesOf) as (keyof PlanLists)[];
  const lists = Object.fromEntries(kinds.map(undo)) as PlanLists;

  const usedVlans = [...lists.wifis, ...lists.switchPorts, ...lists.televisionPoints].map(({ vlanId }) => vlanId);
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
