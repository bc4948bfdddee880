import { askTwice, Refused } from '#/core/changes/ensureSuccess';
import { runSteps, type Step } from '#/core/changes/runSteps';
import { reasonOf } from '#/core/reasonOf';
import { sentences } from '#/core/text/phrases';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList, failed } from '#/services/cloud/cloudCall';
import { getSmartSceneVlanInfo, type VlanPool } from '#/services/cloud/smartScene';
import { getSmartSceneSsidList, type SceneSsidConf } from '#/services/cloud/smartSceneNetworks';
import { sceneObstacles } from '../sceneObstacles';
import { sceneProgramKeyList } from '../sceneTables';
import { askForScene } from './initSmartScene';

/** The network's VLANs. `everyInterface`: with those that give out no addresses. */
export const readVlanPools = async (network: NetworkRecord, everyInterface = false): Promise<VlanPool[]> =>
  demandList((await atCloud(network, (groupId) => getSmartSceneVlanInfo(groupId, everyInterface))).data);

export const readSceneSsids = async (network: NetworkRecord): Promise<SceneSsidConf[]> =>
  demandList((await atCloud(network, getSmartSceneSsidList)).data);

/** Obstacles that may pass: the gateway itself can take a plan. */
const passingObstacles: unknown[] = [sceneObstacles.offline, sceneObstacles.unknownDevice];

/**
 * Whether the cloud says that the network's gateway takes no plan: then it may lack limits, routes and rules for
 * guests.
 */
export const lacksPlan = async (network: NetworkRecord): Promise<boolean> => {
  const scene = await askForScene(network);
  if (!scene.success) return false;
  const base = scene.businessList?.find(({ businessId }) => businessId === sceneProgramKeyList.base.key);
  const { code } = (base?.params?.unSupportCode ?? {}) as { code?: number };
  return !base?.isSupport && !passingObstacles.includes(code);
};

/** Reads what every gateway with a plan has. Returns undefined if a network without a plan refuses it. */
export const readIfPlanned = <T>(network: NetworkRecord, read: () => Promise<T>): Promise<T | undefined> =>
  askTwice(read).catch(async (error) => {
    if (error instanceof Refused && (await lacksPlan(network))) return undefined;
    throw error;
  });

/** `code` 0: the cloud has taken the change, and tells the devices. */
export type Outcome = { code: number; msg: string };

/** Throws the message of a change that failed. */
export const demandDone = <T extends Outcome>(outcome: T): T => {
  if (outcome.code !== 0) throw new Error(outcome.msg);
  return outcome;
};

/** Runs the steps of a change that isn't continued after a failure. */
export const runAllSteps = async (steps: Step[] | Promise<Step[]>): Promise<undefined> =>
  void (await runSteps({}, '', async () => steps));

/** Runs all `works`, even if some fail. Throws one error with all their messages. */
export const tryAll = async (works: (() => Promise<unknown>)[]): Promise<void> => {
  const faults: unknown[] = [];
  for (const work of works) await work().catch((error) => void faults.push(error));
  if (faults.length > 1) throw new Error(sentences(...faults.map(reasonOf)));
  if (faults.length) throw faults[0];
};

/** Returns the outcome of `work`, which may return a message for the user. */
export const outcomeOf = async (work: () => Promise<string | undefined>): Promise<Outcome> => {
  try {
    return { code: 0, msg: (await work()) ?? '' };
  } catch (error) {
    return { code: (error instanceof Refused && error.code) || -1, msg: failed(error).msg };
  }
};
