import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';

/** Takes up a network that somebody else offers. */
export const importShareNet = cloudCall(
  (shareCode: string): CloudRequest => ({
    method: 'POST',
    route: route`/service/api/network/cooperate/share/import?shareCode=${shareCode}&access_token=`,
    data: {},
    timeout: 8000,
  }),
);
