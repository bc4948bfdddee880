import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

/** A video recorder as it is added. */
export type NewRecorder = {
  groupId: GroupId;
  /** The id of one of the makers that the cloud knows. */
  nvrManufacturer?: string | number;
  nvrIp: string;
  nvrUser: string;
  nvrPwd: string;
  nvrName: string;
  ipcUplinkSw: 'SMART';
};

/** A change of a recorder; its password stays unless there is a new one. */
export type RecorderChange = Omit<NewRecorder, 'nvrManufacturer' | 'nvrPwd'> & { id: string | number; nvrPwd?: string };

export type NvrRecord = {
  id: string | number;
  nvrIp: string;
  nvrName?: string;
  nvrUser?: string;
  nvrManufacturer?: string | number;
};

/** The switch port of a camera. Without `sn`, the cloud doesn't know it. `portId` counts from 0. */
type CameraPort = { sn?: string; port?: string; portId?: string | number };

/** A camera that was recognised by its traffic. */
export type AutoIpcRecord = CameraPort & {
  ipcMac?: string;
  ipcName?: string;
  ipcAliasName?: string;
  /** Contains "up", in upper or lower case, if the camera is connected. */
  portStatus?: string;
};

/** A camera that a recorder reports. */
export type NvrIpcRecord = CameraPort & {
  mac?: string;
  channelName?: string;
  ipcAliasName?: string;
  online?: boolean;
};

export const getNvr = cloudCall(
  (groupId: GroupId): CloudRequest<{ list: NvrRecord[] }> => ({
    method: 'GET',
    route: route`/service/api/tlview/nvr/list?groupId=${groupId}&access_token=`,
  }),
);

export const addNvr = cloudCall((recorder: NewRecorder) => ({
  method: 'POST',
  route: '/service/api/tlview/nvr/add?access_token=',
  data: recorder,
  quiet: true,
}));

export const updateNvr = cloudCall((recorder: RecorderChange) => ({
  method: 'POST',
  route: '/service/api/tlview/nvr/update?access_token=',
  data: recorder,
  quiet: true,
}));

export const deleteNvr = cloudCall((groupId: GroupId, id: string | number) => ({
  method: 'DELETE',
  route: route`/service/api/tlview/nvr/delete?id=${id}&groupId=${groupId}&access_token=`,
}));

/** The makers whose recorders can be added. */
export const getSupportedNvrManu = cloudCall(
  (): CloudRequest<{ list: { id: string | number; name: string }[] }> => ({
    method: 'GET',
    route: '/service/api/tlview/nvr/nvr_manu?access_token=',
  }),
);

/** Tells the cloud to sign in to a recorder through a tunnel. `getNvrStatus` reads the result. */
export const loginNvrByTunnel = cloudCall((groupId: GroupId, nvrIp: string) => ({
  method: 'GET',
  route: route`/service/api/itmgt/nvr/login_by_tunnel?groupId=${groupId}&nvr_ip=${nvrIp}&access_token=`,
}));

/** `status` is "unconnect" while the cloud is still connecting. `nvrMsg` gives the reason for a failure. */
export const getNvrStatus = cloudCall(
  (groupId: GroupId, nvrIp: string): CloudRequest<{ status: 'connected' | 'unconnect' | 'error'; nvrMsg: string }> => ({
    method: 'GET',
    route: route`/logbiz/api/tlview/nvr_status?groupId=${groupId}&nvrIp=${nvrIp}&access_token=`,
  }),
);

/** The cameras that the cloud recognised by their traffic. */
export const getIpcByFlow = cloudCall(
  (groupId: GroupId): CloudRequest<{ list: AutoIpcRecord[] }> => ({
    method: 'GET',
    route: route`/service/api/itmgt/terminal/ipc?groupId=${groupId}&access_token=`,
  }),
);

/** The cameras behind the recorders, by the recorder's address. */
export const getIpcByNvr = cloudCall(
  (groupId: GroupId): CloudRequest<{ ipcList: Record<string, NvrIpcRecord[]> }> => ({
    method: 'GET',
    route: route`/service/api/itmgt/terminal/nvr_ipc?groupId=${groupId}&access_token=`,
  }),
);

export const deleteIpc = cloudCall((groupId: GroupId, macs: string | string[]) => ({
  method: 'DELETE',
  route: route`/service/api/itmgt/terminal/del_ipc?groupId=${groupId}&macs=${macs}&access_token=`,
}));

const recognitionRouteOf = (groupId: GroupId) =>
  route`/pyservice/api/recognizer/camera/building?group_id=${groupId}&access_token=`;

export const triggerRecognizeIpcByFlow = cloudCall((groupId: GroupId) => ({
  method: 'POST',
  route: recognitionRouteOf(groupId),
  data: {},
}));

/** Succeeds once the recognition has ended. */
export const getRecognizeIpcByFlow = cloudCall((groupId: GroupId) => ({
  method: 'GET',
  route: recognitionRouteOf(groupId),
}));

/** `data` is true once a user has accepted the terms of the camera service for this network. */
export const isUserAgreeNvrUserAgreement = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: boolean }> => ({
    method: 'GET',
    route: route`/service/api/tlview/config/agreement?groupId=${groupId}&access_token=`,
  }),
);

export const setUserAgreeNvrUserAgreement = cloudCall((groupId: GroupId, isAgreed: boolean) => ({
  method: 'POST',
  route: '/service/api/tlview/config/agreement?access_token=',
  data: { groupId, agreement: isAgreed },
}));
