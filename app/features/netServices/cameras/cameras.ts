import { macText } from '#/core/helpers/mac';
import { poll } from '#/core/helpers/poll';
import type { StopFlag } from '#/core/helpers/time';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  type AutoIpcRecord,
  getIpcByFlow,
  getIpcByNvr,
  getRecognizeIpcByFlow,
  type NvrIpcRecord,
  triggerRecognizeIpcByFlow,
} from '#/services/cloud/cameras';
import { demandDocument, demandList } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';

/** Begins the keys of all reads of a network's cameras and recorders, so that each write renews them. */
export const cameraKey = ({ lnid }: NetworkRecord) => ['netCameras', lnid] as const;

/**
 * Where a camera was found. Switches see its cable, recorders its pictures: a frozen camera is online only for the
 * switches.
 */
export type CameraSource = 'traffic' | 'recorders';

/** `sn`: the camera's switch; empty if unknown. */
export type Camera = {
  source: CameraSource;
  mac: string;
  name: string;
  isOnline: boolean;
  sn: string;
  port: string;
  portId: string | number;
};

type CameraState = Pick<Camera, 'source' | 'mac' | 'name' | 'isOnline'>;

const withSwitch = ({ sn = '', port = '', portId = '' }: AutoIpcRecord | NvrIpcRecord, state: CameraState): Camera => ({
  ...state,
  sn,
  port,
  portId,
});

const fromTraffic = (camera: AutoIpcRecord) => {
  const { ipcMac: mac = '', ipcAliasName, ipcName, portStatus = '' } = camera;
  const name = ipcAliasName || ipcName || macText(mac);
  return withSwitch(camera, { source: 'traffic', mac, name, isOnline: /up/i.test(portStatus) });
};

const fromRecorder = (camera: NvrIpcRecord) => {
  const { mac = '', ipcAliasName, channelName, online } = camera;
  const name = ipcAliasName || channelName || macText(mac);
  return withSwitch(camera, { source: 'recorders', mac, name, isOnline: !!online });
};

/** Puts offline cameras first: users look for them. */
const offlineFirst = (cameras: Camera[]) => cameras.sort((a, b) => Number(a.isOnline) - Number(b.isOnline));

/** The cameras that the last recognition found. */
export const readCamerasByTraffic = async (network: NetworkRecord): Promise<Camera[]> => {
  const { list } = await atCloud(network, getIpcByFlow);
  return offlineFirst(demandList(list).map(fromTraffic));
};

/** The cameras by their recorder's address. Recorders to which the cloud isn't connected are missing. */
export const readCamerasByRecorder = async (network: NetworkRecord): Promise<Map<string, Camera[]>> => {
  const { ipcList } = await atCloud(network, getIpcByNvr);
  const lists = Object.entries(demandDocument(ipcList));
  return new Map(lists.map(([address, cameras]) => [address, offlineFirst((cameras ?? []).map(fromRecorder))]));
};

const POLL_INTERVAL_MS = 3000;

/**
 * Has the cloud look for cameras in the network's traffic, and waits a while. What it has found by then can be read.
 */
export const recogniseCameras = async (network: NetworkRecord, stopFlag: StopFlag) => {
  await atCloud(network, triggerRecognizeIpcByFlow);
  const hasEnded = () => callInTenant(network, () => getRecognizeIpcByFlow(network.nimboGroupId));
  await poll(hasEnded, ({ success }) => success, { every: POLL_INTERVAL_MS, tries: 5, stopFlag });
};
