import { Refused } from '#/core/changes/ensureSuccess';
import type { ChangeProgress } from '#/core/changes/runSteps';
import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { listsAfter, listsOf, type PlanLists, signsOf, withLists } from './planLists';
import type { SceneChange, SceneView } from './SceneChange';
import type { SceneDeviceConfig } from './SceneCloudConfig';

// A plan is one call to the cloud, so it arrives whole or not at all. If the answer is lost, the next attempt learns from the
// cloud's number of plans whether it has arrived, and works out its own plan as if the earlier one had never been sent.

type Now = SceneChange['current'];

/** An attempt of a page to set a network up. */
export type Tried = SceneView & {
  /** What the devices had before. */
  former?: Now;
  sent?: SceneDeviceConfig[];
  /** How far the settings by address have followed their networks. */
  progress?: ChangeProgress;
};

/** Adds an attempt to `tried` and sends it. Removes it again if the cloud refuses it. */
export const sendAttempt = async <T>(tried: Tried[], attempt: Tried, send: () => Promise<T>): Promise<T> => {
  tried.push(attempt);
  try {
    return await send();
  } catch (error) {
    if (error instanceof Refused) tried.pop();
    throw error;
  }
};

/**
 * Returns a list without the changes that `sent` has made to `former`. Calls `onOther` if one of them is no
 * longer there as it was sent.
 */
const takenBack = <R>(
  signs: (row: R) => unknown[],
  [currentLists, former, sent]: [R[], R[], R[]],
  onOther: () => void,
): R[] => {
  const nameOf = (row: R) => signs(row)[0];
  const areSame = (some: R[], others: R[]) => CompareTwoObj(some.map(signs), others.map(signs));
  return [...new Set([...former, ...currentLists, ...sent].map(nameOf))].flatMap((name) => {
    const named = (rows: R[]) => rows.filter((row) => nameOf(row) === name);
    if (areSame(named(sent), named(former))) return named(currentLists);
    if (!areSame(named(currentLists), named(sent))) onOther();
    return named(former);
  });
};

const kinds = Object.keys(signsOf) as (keyof PlanLists)[];

/**
 * Returns the network's configuration without this page's earlier attempts, so that the next one can be worked out like the
 * first. Drops attempts that never arrived. Throws if others have changed or use the same settings, unless `isAlone`.
 */
export const withoutTries = (current: Now, tried: Tried[], isAlone = false): Now => {
  let left = current;
  for (const attempt of [...tried].reverse()) {
    if (!attempt.former || !attempt.sent || attempt.former.runs === current.runs) {
      tried.splice(tried.indexOf(attempt), 1);
      continue;
    }
    const [currentLists, former] = [listsOf(left), listsOf(attempt.former)];
    const sent = listsAfter(former, attempt.sent);
    let isOther = false;
    const back = (kind: keyof PlanLists) =>
      takenBack(signsOf[kind] as (row: unknown) => unknown[], [currentLists[kind], former[kind], sent[kind]], () => {
        isOther = true;
      });
    const lists = Object.fromEntries(kinds.map((kind) => [kind, back(kind)])) as PlanLists;
    const removedVlanRecords = currentLists.vlans.filter(
      ({ vlanId }) => !lists.vlans.some((row) => row.vlanId === vlanId),
    );
    const users = [...lists.wifis, ...lists.sockets, ...lists.points].map(({ vlanId }) => vlanId);
    if (!isAlone && (isOther || removedVlanRecords.some(({ vlanId }) => users.includes(vlanId)))) {
      throw new Error(I18n.t('NetSceneSmart.networkChanged'));
    }
    left = withLists(left, lists);
  }
  return left;
};
