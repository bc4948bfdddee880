import { checkFlowCfg } from '#/model/scene/config/checkItems';
import type { FlowCfg, FlowItem, FlowPolicyItem } from '#/model/scene/config/SceneWorkConfig';
import type { Rates } from '../RateFields';

type Flow = FlowItem['flowCfg'];

/** The changed settings, or what is wrong with the speeds. */
export type FlowResult = { flow: Flow; fault?: undefined } | { fault: string };

export const isGuarantee = ({ flowCfg }: FlowPolicyItem) => flowCfg.mode === 'per_ip';

export const ratesOf = (policy: FlowPolicyItem): Rates => {
  const { downRate, upRate, downRateG, upRateG } = policy.flowCfg;
  return isGuarantee(policy) ? { downSpeed: downRateG, upSpeed: upRateG } : { downSpeed: downRate, upSpeed: upRate };
};

const limitOf = ({ downSpeed, upSpeed }: Rates): FlowCfg => ({
  enable: true,
  isLimit: true,
  mode: 'share',
  downRate: downSpeed,
  upRate: upSpeed,
  downRateG: '',
  upRateG: '',
});

const guaranteeOf = (rates: Rates): FlowCfg => ({
  ...limitOf(rates),
  mode: 'per_ip',
  downRate: '',
  upRate: '',
  downRateG: rates.downSpeed,
  upRateG: rates.upSpeed,
});

/** Returns the settings with one changed policy. */
const withPolicy = (flow: Flow, key: string, change: (flowCfg: FlowCfg) => FlowCfg): Flow => {
  const list = flow.flowUdp.list.map(
    (policy): FlowPolicyItem => (policy.key === key ? { ...policy, flowCfg: change(policy.flowCfg) } : policy),
  );
  return { ...flow, flowUdp: { ...flow.flowUdp, list } };
};

/** Sets the speed of the whole line. */
export const setLineSpeeds = (flow: Flow, rates: Rates): FlowResult => {
  const { success, msg } = checkFlowCfg(limitOf(rates));
  return success ? { flow: { ...flow, totalDown: rates.downSpeed, totalUp: rates.upSpeed } } : { fault: msg };
};

/** Sets a business's speeds. They are a guarantee if it had one before, else a limit. */
export const setPolicy = (flow: Flow, policy: FlowPolicyItem, rates: Rates): FlowResult => {
  const newSpeeds = isGuarantee(policy) ? guaranteeOf(rates) : limitOf(rates);
  const { success, msg } = checkFlowCfg(newSpeeds);
  if (!success) return { fault: msg };
  return { flow: withPolicy(flow, policy.key, (current) => ({ ...current, ...newSpeeds })) };
};

export const removePolicy = (flow: Flow, key: string): Flow =>
  withPolicy(flow, key, (current): FlowCfg => ({ ...current, isLimit: false }));
