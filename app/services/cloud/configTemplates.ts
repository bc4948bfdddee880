import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

type Id = string | number;

/** What a template sets for one radio of each access point. */
export type TemplateRadio = {
  id?: Id;
  radioId: number;
  /** In dBm. Weaker clients are disconnected. */
  kickstaRssilow?: number | string;
};

/** The templates from which a network's access points take their settings. */
export const getGroupTemplatesInfo = cloudCall(
  (groupId: GroupId): CloudRequest<{ tempList: { id: Id }[] }> => ({
    method: 'GET',
    route: route`/service/api/conf/group/${groupId}/templates?access_token=`,
    timeout: 30000,
  }),
);

export const getGroupTemplateConf = cloudCall(
  (templateId: Id): CloudRequest<{ radioList: TemplateRadio[] }> => ({
    method: 'GET',
    route: route`/service/api/conf/template/${templateId}/confs?access_token=`,
    timeout: 30000,
    mayLack: ['radioList'],
  }),
);

/** Changes the radio settings with this `id`, or adds new ones if there is no `id`. `tempId`: the template. */
export const setGroupRadioConfig = cloudCall(
  (tempId: Id, radioConfEntity: TemplateRadio): CloudRequest => ({
    method: radioConfEntity.id ? 'PUT' : 'POST',
    route: radioConfEntity.id
      ? route`/service/api/conf/template/${tempId}/radio/${radioConfEntity.id}?access_token=`
      : route`/service/api/conf/template/${tempId}/radio?access_token=`,
    data: { tempId, radioConfEntity },
  }),
);
