import { askTwice } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getWanPortConfig } from '#/services/cloud/gateway';

export type WanVlan = { vlanId: number; tag?: unknown };

/** Returns the VLANs of the gateway's Internet lines, or undefined if the cloud doesn't tell. */
export const readWanVlans = async (network: NetworkRecord): Promise<WanVlan[] | undefined> => {
  const sn = gatewaySnOf(network);
  if (!sn) return [];
  const reply = await askTwice(() => atCloud(network, () => getWanPortConfig(sn))).catch(() => undefined);
  const lines = reply?.data;
  if (!Array.isArray(lines)) return undefined;
  return lines.flatMap(({ vlanid, tag }) => (vlanid ? [{ vlanId: Number(vlanid), tag }] : []));
};

/**
 * Returns the question to ask before something moves from VLAN `before` to `vlan`, if an Internet line may have `vlan`.
 * `wans`: the VLANs of the Internet lines, or undefined if the cloud hasn't told them.
 */
export const wanQuestionFor = (wans: unknown[] | undefined, vlan: string, before?: string): string | undefined =>
  wans || vlan === '1' || vlan === before ? undefined : I18n.t('sceneConfig.wanVlanUnread', { vlan });
