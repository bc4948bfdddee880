import { Urls } from '#/core/constants/Urls';
import { type CloudNetwork, type CloudRequest, cloudCall, demand, given, route } from '#/services/cloud/cloudCall';

/** What the cloud remembers for a network by key; "networkScene" holds its scene. */
export type KeyValue = { key: string; value: string };

export const fetchNetworkKvFromNimbo = cloudCall(
  ({ nimboGroupId }: CloudNetwork, { key }: { key?: string } = {}): CloudRequest<{ list: KeyValue[] }> => ({
    method: 'GET',
    route: `${route`/service/api/ovra/app/network/kv?group_id=${nimboGroupId}`}${given('&key=', key)}&access_token=`,
  }),
);

export type KeyValues = { groupId?: number; list: KeyValue[] };

export const updateNetworkKvFromNimbo = cloudCall((_network: unknown, data: KeyValues) => ({
  method: 'POST',
  route: '/service/api/ovra/app/network/kv?access_token=',
  data,
}));

/** `radioId` 1 is 2.4 GHz, 2 is 5 GHz. */
export type RadioPower = { radioId: number; channel: number | string; transmitPower: number | string };

/** Throws with the cloud's message if it refuses. */
export const _getRadioChannelPower = async (_network: unknown, sn: string): Promise<RadioPower[]> => {
  const reply = await demand<{ radioList: RadioPower[] }>({
    method: 'GET',
    route: route`/service/api/conf/dev_confs/channel_power/device/${sn}?access_token=`,
  });
  return reply.radioList ?? [];
};

/** New channels and powers of one access point. Missing ones stay. */
export type DeviceRadios = { sn: string; channel2g?: string; power2g?: string; channel5g?: string; power5g?: string };

/** Throws with the cloud's message if it refuses. */
export const _saveRadioChannelPower = async (
  { nimboGroupId }: CloudNetwork,
  data: { radioList: DeviceRadios[] },
): Promise<0> => {
  await demand({
    method: 'PUT',
    route: route`/service/api/conf/dev_confs/channel_power/group/${nimboGroupId}?access_token=`,
    data,
  });
  return 0;
};

export const getNetScore2 = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<{ totalScore: number; totalLevel: string }> => ({
    via: 'direct',
    method: 'GET',
    route: Urls.nimboPath.netScore(nimboGroupId),
  }),
  ({ code, totalScore, totalLevel }) => (code === 0 ? { totalScore, level: totalLevel } : {}),
);

/** Removes a network from the cloud; its devices are free again. */
export const deleteGroup = cloudCall((groupId: number) => ({
  method: 'DELETE',
  route: route`/service/api/group/${groupId}?access_token=`,
  timeout: 8000,
}));
