import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';

type Kind = 'AP' | 'SWITCH' | 'GATEWAY';

const requestModels = cloudCall(
  (kind: Kind): CloudRequest<{ list: { deviceModel: string }[] }> => ({
    via: 'proxyIntl',
    method: 'GET',
    route: route`/service/api/ovraapp/model/list?device_class=${kind}`,
    timeout: 8000,
  }),
);

type Models = Record<Kind, string[]> & { isWhole: boolean };

/** The models that are found by joining their Wi-Fi. Never throws: `isWhole` is false if some are missing. */
export const readModels = async (): Promise<Models> => {
  const models: Models = { AP: [], SWITCH: [], GATEWAY: [], isWhole: true };
  for (const kind of ['AP', 'SWITCH', 'GATEWAY'] as const) {
    const { list } = await requestModels(kind);
    models[kind] = (list ?? []).map(({ deviceModel }) => deviceModel);
    if (!list) models.isWhole = false;
  }
  return models;
};

/** Returns the search text without signs that no model has. */
export const cleaned = (text: string): string => text.trim().replace(/[@!$%^&*()\\/[\]]/g, '');

export const findModels = ({ AP, SWITCH, GATEWAY }: Models, text: string): string[] => {
  const searchText = cleaned(text).toLowerCase();
  return searchText ? [...AP, ...SWITCH, ...GATEWAY].filter((model) => model.toLowerCase().includes(searchText)) : [];
};
