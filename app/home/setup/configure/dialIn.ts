import { Urls } from '#/core/constants/Urls';
import { poll } from '#/core/helpers/poll';
import type { NetworkData } from '#/model/create/types';
import type { WanConfig, WanRequest } from '#/model/wan/WanConfig';
import { getPppoeCheckResult, pppoeCheck } from '#/services/device/wanLines';
import { renewRouterSession } from '../renewRouterSession';

type Account = { user: string; password: string };

export const ONLY_LINE = 'WAN0';

const WAN_INTERFACE = 'wan';
const DIALING_TIMEOUT_MS = 30000;

/**
 * Lets the router try the account. Returns whether the provider refuses it; false also if the router can't find out.
 */
export const isAccountRefused = async (networkData: NetworkData, { user, password }: Account) => {
  const sid = await renewRouterSession(networkData);
  const startResult = await pppoeCheck(Urls.kestro, sid, { intf_name: WAN_INTERFACE, username: user.trim(), password });
  if (!startResult.success) return false;
  const read = () => getPppoeCheckResult(Urls.kestro, sid, WAN_INTERFACE);
  const pace = { every: 2000, until: Date.now() + DIALING_TIMEOUT_MS };
  const answer = await poll(read, ({ success, data }) => !success || data?.status === 'finish', pace);
  return !!answer?.success && answer.data?.result === 'fail';
};

/** Returns settings with this account for the router's only line. Its VLAN stays. */
export const dialInSettingsFor = ({ wan }: NetworkData, { user, password }: Account): WanRequest => {
  const [currentLine = {}] = wan?.wanConfig ?? [];
  const tag: WanConfig = { vlanTagging: currentLine.tag === '1', vlanId: `${currentLine.vlanid ?? ''}` };
  return {
    wanConfigMap: { [ONLY_LINE]: { ...tag, proto: 'pppoe', user: user.trim(), password } },
    currentRoute: 1,
    isSupportWanTag: wan?.wanTagSkill === true,
  };
};
