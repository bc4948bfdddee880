import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';

/** Accepts a network that another user offers. */
export const importShareNet = cloudCall(
  (shareCode: string): CloudRequest => ({
    method: 'POST',
    route: route`/service/api/network/cooperate/share/import?shareCode=${shareCode}&access_token=`,
    data: {},
    timeout: 8000,
  }),
);
