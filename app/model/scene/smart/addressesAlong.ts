import type { Step } from '#/core/changes/runSteps';
import { addLeftText, type ReportedStep } from '#/core/changes/runStepsAndReport';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type LimitChange, movesOf } from '../needs/limitsAfter';
import { moveBlockedAppsStep } from './blockedAppMoves';
import { changeLimitsSteps } from './limitSteps';
import { moveRoutesStep } from './routeMoves';

// Speed limits, routes and blocked applications are set by address. They follow a network that gets other addresses.

/** Whether the user has been told that the gateway refuses. It lasts as long as a form. */
export type Silence = { isSaid?: boolean };

const throwLeftBehind = (error: unknown) => {
  throw new Error(sentences(I18n.t('createNet.leftBehind'), reasonOf(error)));
};

/**
 * Returns the steps that give routes, and rules that block apps, the new addresses of their networks. A step that fails
 * throws an error which says that old addresses may be left. If the rules fail again with the same `silence`, this is
 * only logged, so that the user can finish the form.
 */
export const moveSettingsSteps = (network: NetworkRecord, change: LimitChange, silence: Silence = {}): Step[] => {
  const moves = movesOf(change);
  if (!moves.length) return [];
  const routesStep = moveRoutesStep(network, moves);
  const blockedAppsStep = moveBlockedAppsStep(network, moves);
  /** Throws the first time. Later, only logs the error. */
  const throwOnce = (error: unknown) => {
    if (silence.isSaid) return console.log('blocked applications stay at their addresses:', reasonOf(error));
    silence.isSaid = true;
    return throwLeftBehind(error);
  };
  return [
    { ...routesStep, run: () => routesStep.run().catch(throwLeftBehind) },
    { ...blockedAppsStep, run: () => blockedAppsStep.run().catch(throwOnce) },
  ];
};

/** Returns the steps that adapt everything set by address to a change: limits, routes and blocked applications. */
export const followChangeSteps = async (
  network: NetworkRecord,
  change: LimitChange,
  silence?: Silence,
): Promise<ReportedStep[]> => [
  ...(await changeLimitsSteps(network, change)),
  ...addLeftText('', moveSettingsSteps(network, change, silence)),
];
