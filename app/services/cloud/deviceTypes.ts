import { Urls } from '#/core/constants/Urls';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { type CloudRequest, cloudCall, failText } from '#/services/cloud/cloudCall';

/** One model that the cloud knows. */
export type DeviceType = {
  deviceModel: string;
  deviceClass?: string;
  commonType?: string;
};

/** The models of outdoor access points. `success` says that the cloud answered, whatever its `code`. */
export const fetchOutdoorAPProductClass = cloudCall(
  (): CloudRequest<{ data: string[] }> => ({
    method: 'GET',
    route: Urls.nimboPath.getOutdoorProductClass,
    timeout: 8000,
  }),
  ({ code, msg, data }) => ({ success: true, code, msg, data }),
);

export const fetchAllDeviceTypes = cloudCall(
  (): CloudRequest<{ list: DeviceType[] }> => ({
    via: 'direct',
    method: 'GET',
    route: Urls.nimboPath.getAllDeviceType,
    wait: 8000,
    quiet: true,
  }),
  ({ list }) => ({ list: list ?? [] }),
);

/** Returns the cloud's device types by model. Reads them again if none are stored or `force` is set. */
export const getNimboAllDeviceTypeMap = async (force = false): Promise<Record<string, DeviceType>> => {
  const storedTypes = (store.getState().deviceTypeMap.nimboAllDeviceTypeMap ?? {}) as Record<string, DeviceType>;
  if (!force && Object.keys(storedTypes).length) return storedTypes;
  const { success, list = [] } = await fetchAllDeviceTypes();
  if (!success) return storedTypes;
  const types = { ...storedTypes, ...Object.fromEntries(list.map((type) => [type.deviceModel, type])) };
  store.dispatch(appActions.setNimboAllDeviceTypeMap(types));
  return types;
};

/** What a model can do, such as "max_user" of the class "TERMINAL". Needs no login. */
export const getCloudAbility = cloudCall(
  (productClass: string, abilityTypeList: string[]): CloudRequest<{ ability: Record<string, string> }> => ({
    via: 'proxyNoKey',
    method: 'POST',
    route: '/service/api/deviceclass/ability',
    data: { productClass, abilityTypeList },
    failure: failText('utils.getAbilityFail'),
  }),
);
