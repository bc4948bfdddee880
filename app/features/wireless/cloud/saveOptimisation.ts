/*
 * Turns the user's changes into steps for `runSteps`, the scene before the scan switch. The
 * functions of ratioConfig return failures instead of throwing them, so each result passes through
 * `ensureSuccess`.
 */
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps, type Step } from '#/core/changes/runSteps';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { selectWifiEnvironment, switchGroupScanConfig } from './ratioConfig';

/** The settings that the user has changed. `scan`: access points scan when they first come online. */
export type OptimisationChange = { scene?: string; scan?: boolean };

export const saveOptimisation = (
  network: NetworkRecord,
  change: OptimisationChange,
  progress: ChangeProgress,
): Promise<void> =>
  runSteps(progress, change, async () => {
    const { scene, scan } = change;
    const steps: Step[] = [];
    // Undefined means unchanged. Comparing with it matters for `scan`, where false is a choice to
    // be saved.
    if (scene !== undefined) steps.push({ run: () => ensureSuccess(selectWifiEnvironment(network, scene)) });
    if (scan !== undefined) steps.push({ run: () => ensureSuccess(switchGroupScanConfig(network, scan)) });
    return steps;
  });
