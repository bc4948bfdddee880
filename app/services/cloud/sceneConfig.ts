import {
  type CloudRequest,
  cloudCall,
  failText,
  type GroupId,
  given,
  moveToData,
  route,
} from '#/services/cloud/cloudCall';
import type { VlanPool } from '#/services/cloud/smartScene';

// Scene types are the cloud's own names, such as "HOTEL". The operation id (`opsid`) is the same for all calls of one
// run, and empty for other calls.

const slow = { timeout: 30000, wait: 30000 };

type PushAnswer = {
  /** How long the devices will take. */
  confPredictSecond: number;
};

/** Configures a network with a gateway as a scene. */
export const setSceneConfig = cloudCall(
  (groupId: GroupId, sceneType: string, opsid: string, config: object): CloudRequest<PushAnswer> => ({
    method: 'POST',
    route: route`/service/api/sceneconfv2/${groupId}/sceneconf/quick?scene_type=${sceneType}&ops_id=${opsid}&access_token=`,
    data: config,
    failure: failText('utils.configScenceFailed'),
  }),
);

/** Configures a network without a gateway, device by device. */
export const setNoneGwSceneConfig = cloudCall(
  (groupId: GroupId, sceneType: string, opsid: string, deviceConfigs: object[]): CloudRequest<PushAnswer> => ({
    method: 'POST',
    route: route`/service/api/sceneconfv2/${groupId}/sceneconf/withoutgw/quick?scene_type=${sceneType}&ops_id=${opsid}&access_token=`,
    data: deviceConfigs,
    failure: failText('utils.configScenceFailedNoGW'),
  }),
);

/** The result of a command that the cloud sent to a device. */
export type DeviceLog = {
  id: string | number;
  devSn: string;
  status: 'SUCCESS' | 'RUNNING' | 'QUEUE' | 'FAIL' | 'ABORT' | 'NO_NEED' | 'OFFLINE' | 'NEVER_ONLINE';
  /** Milliseconds since the epoch. */
  createTime: number;
  execTypeName?: string;
  /** Its parts are joined by ";". */
  confOverview?: string;
};

export type DeviceLogQuery = { page: number; perPage: number; sn?: string; startTime?: number; endTime?: number };

export const getDevConfigState = cloudCall(
  (groupId: GroupId, query: DeviceLogQuery): CloudRequest<{ execDevLogs: DeviceLog[]; count: number }> => ({
    method: 'GET',
    route:
      route`/service/api/conf/log/exec_device_log/${groupId}?lastid=${query.page}&limit=${query.perPage}` +
      given('&dev_sn=', query.sn) +
      given('&time_range_start=', query.startTime || null) +
      given('&time_range_end=', query.endTime || null) +
      '&access_token=',
    quiet: true,
    failure: failText('utils.getDevConfigStatusFail'),
  }),
  moveToData,
);

/** Tells a device to apply its configuration again. */
export const reTryNimboCmd = cloudCall(
  (sn: string, data: { confs: string[] }) => ({
    method: 'POST',
    route: route`/service/api/conf/device/${sn}/trigger?access_token=`,
    data,
    wait: 30000,
    failure: failText('utils.manualCloudCmdFail'),
  }),
  (reply) => reply,
);

export const setPersistentconnect = cloudCall((groupId: GroupId, snList: string | string[]) => ({
  method: 'POST',
  route: route`/service/api/sceneconfv2/${groupId}/persistentconnect/config?sn=${snList}&access_token=`,
  data: {},
  ...slow,
}));

type SceneDocument = {
  sceneType: string;
  list: { sn: string }[];
  networkVlanDhcpList: VlanPool[];
  opsIdCount: number;
};

/** How the network is configured now. */
export const getSceneConfig2 = cloudCall(
  (groupId: GroupId): CloudRequest<SceneDocument> => ({
    method: 'GET',
    route: route`/service/api/sceneconfv2/reconf/conf_detail?group_id=${groupId}&access_token=`,
    data: {},
    quiet: true,
    ...slow,
  }),
);

/** Whether the network can be configured again. `code` 37011: `list` names the devices that prevent it. */
export const getSceneSupportInfo = cloudCall(
  (groupId: GroupId): CloudRequest<{ list: { commonType: string; productType: string }[] }> => ({
    method: 'GET',
    route: route`/service/api/sceneconfv2/reconf/check?group_id=${groupId}&access_token=`,
    data: {},
    ...slow,
  }),
);

/** A VLAN that the scene gives to the switches by default. */
export type SceneVlan = {
  relateWlanId: number;
  desc: string;
  vlanId: number;
  gwSviIpAddr: string;
  gwSviMask: string;
};

export const getSceneDefaultItem = cloudCall(
  (groupId: GroupId, sceneType: string): CloudRequest<{ data: SceneVlan[] }> => ({
    method: 'GET',
    route: route`/service/api/sceneconfv2/${groupId}/preconf/swvlandhcps?scene_type=${sceneType}&access_token=`,
    failure: failText('utils.getScenceDefaultConfigFail'),
  }),
  moveToData,
);

/** A service of a scene, and the kind of device and the firmware that can carry it. */
export type SceneAbility = {
  businessType: string;
  /** The lowest generation of the firmware, "ALL" or "NA". */
  softwareVersion: string;
  productType: string;
  deviceRole: string;
  /** A device of one of these types has to be online. Absent if none is needed. */
  relateDeviceType?: string[];
};

/** Which services of a scene these devices can carry, by "<product type>_<role>". */
export const getSceneTopoAbility = cloudCall(
  (
    sceneType: string,
    roles: { deviceRole: string; productType: string }[],
  ): CloudRequest<{ data: Record<string, SceneAbility[]> }> => ({
    method: 'POST',
    route: route`/service/api/sceneconfv2/scene_ability/${sceneType}?access_token=`,
    data: roles,
    wait: 30000,
    quiet: true,
    failure: failText('utils.getScenceSkillFail'),
  }),
  moveToData,
);

/** Stores only which scene the network is. `alias`: the user's own name for the scene. */
export const setNimboScene = cloudCall((groupId: GroupId, scene: string, alias?: string) => ({
  method: 'POST',
  route:
    route`/service/api/sceneconfv2/reconf/updscene?group_id=${groupId}&scene=${scene}` +
    given('&alias=', alias) +
    '&access_token=',
  data: {},
  ...slow,
}));
