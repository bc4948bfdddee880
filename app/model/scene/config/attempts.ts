import { Refused } from '#/core/changes/ensureSuccess';
import { businessAsConfigured, type CloudSource, isDefaultVlan } from './cloudVlans';
import { haveSame, type SceneView } from './SceneChange';
import type { SceneDeviceConfig } from './SceneCloudConfig';
import type { SceneBusinessItem, SceneWorkConfig } from './SceneWorkConfig';

/** A plan that the cloud has taken. */
export type TakenPlan = {
  /** How long the devices will take. */
  seconds?: number;
  sceneType?: string;
  /** The Wi-Fis and wired networks that the devices get. */
  networks: Pick<SceneWorkConfig, 'wirelessList' | 'lineNetList'>;
  /** Adapts settings that name addresses or Wi-Fis. */
  adaptOtherSettings: () => Promise<void>;
};

/** A plan that a page has sent, possibly with an unknown result. */
export type SceneAttempt = SceneView & {
  /** How many plans the cloud had received before. */
  planCount?: number;
  /** Adapts settings that name addresses or Wi-Fis. Called again after a failure, it goes on where it stopped. */
  adaptOtherSettings?: () => Promise<void>;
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
    'wirelessList',
    'lineNetList',
    'applicationList',
    'loqDevList',
    'vuPortSelected',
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
    throw error;
  }
};

/** Returns a plan as the devices will report it: what shares a VLAN has the same addresses, limits and access. */
export const asReported = (
  plan: SceneView,
  { gateway, vlans }: CloudSource,
  [config]: SceneDeviceConfig[],
): SceneView => {
  const defaultVlans = vlans.filter(({ vlanId }) => isDefaultVlan(vlanId));
  const source = { gateway: { ...gateway, ...config }, vlans: [...defaultVlans, ...(config?.vlanDhcpConfReqs ?? [])] };
  const convert = (item: SceneBusinessItem): SceneBusinessItem =>
    item.enable && item.isOpen ? businessAsConfigured(source, Number(item.vlan), item) : item;
  return { ...plan, wirelessList: plan.wirelessList.map(convert), lineNetList: plan.lineNetList.map(convert) };
};
