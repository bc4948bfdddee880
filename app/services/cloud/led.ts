import { getTimeStamp } from '#/core/helpers/time';
import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

/** Whether the devices of a network light their LEDs. */
export const getLedConfig = cloudCall(
  (groupId: GroupId): CloudRequest<{ enable: boolean }> => ({
    method: 'GET',
    route: route`/service/api/ovra/conf/group/${groupId}/led?access_token=`,
  }),
);

export const setLedConfig = cloudCall((groupId: GroupId, enable: boolean) => ({
  method: 'PUT',
  route: route`/service/api/ovra/conf/group/${groupId}/led?configId=${getTimeStamp()}&access_token=`,
  data: { enable },
}));
