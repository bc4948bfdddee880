import { isConfirmed } from '#/core/changes/writeAndVerify';
import type { ScreenProps } from '#/core/navigation';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { deleteIpc } from '#/services/cloud/cameras';
import { demandList } from '#/services/cloud/cloudCall';
import { type Alarm, getAlarm, getDevDetail } from '#/services/switch/cloud/care';
import { restartPort } from '#/services/switch/cloud/poe';
import { getFlowShow, interfaceflow, portMsg } from '#/services/switch/cloud/ports';
import { readCamerasByRecorder, readCamerasByTraffic } from './cameras';

export type CameraInUse = ScreenProps<'IpcDetail'>['route']['params'];

/** Returns undefined if the camera's `source` no longer lists it. */
export const isCameraOnline = async ({ network, source, ipcMac }: CameraInUse): Promise<boolean | undefined> => {
  const cameras =
    source === 'traffic'
      ? await readCamerasByTraffic(network)
      : [...(await readCamerasByRecorder(network)).values()].flat();
  return cameras.find(({ mac }) => mac === ipcMac)?.isOnline;
};

export const readCameraPort = async ({ network, sn, port }: CameraInUse) =>
  (await atCloud(network, () => portMsg(sn, port))).data ?? {};

/** From kilobytes to megabits. */
const megabits = (rate = 0) => ((rate * 8) / 1024).toFixed(2);

/** Reads the switch's model, and the port's state and traffic. `up` is what the camera sends and the port receives. */
export const readFacts = async (camera: CameraInUse) => {
  const { network, sn, port } = camera;
  const query = { buildingId: network.nimboGroupId, sn, interfaceShorts: [port] };
  const model = (await atCloud(network, () => getDevDetail(sn))).data?.productClass ?? '';
  const [flow] = (await atCloud(network, () => interfaceflow(query))).data ?? [];
  return { model, up: megabits(flow?.downRate), down: megabits(flow?.upRate), port: await readCameraPort(camera) };
};

export type CameraFacts = Awaited<ReturnType<typeof readFacts>>;

type PortAlarm = Alarm & { createTime?: number; warnLog?: string; solution?: string };

export const readAlarms = async ({ network, sn, port }: CameraInUse): Promise<PortAlarm[]> => {
  const query = { groupId: network.nimboGroupId, sn, page: 1, perPage: 50 };
  const { data } = await atCloud(network, () => getAlarm(query));
  return demandList(data).filter(({ identityKey }) => identityKey === port);
};

/** 4.8 hours. */
const TREND_SPAN_MS = 17280000;

export const readTrend = async ({ network, sn, port }: CameraInUse) => {
  const end = Date.now();
  const span = { start: end - TREND_SPAN_MS, end, interfaceShort: port };
  return demandList((await atCloud(network, () => getFlowShow(sn, network.nimboGroupId, span))).data);
};

/** Cuts the power of the camera's port for a moment. Returns false if no answer came. */
export const restartCamera = ({ network, sn, portId }: CameraInUse): Promise<boolean> =>
  isConfirmed(changeAtCloud(network, () => restartPort({ sn, portId })));

/** Removes the camera from the lists. It appears again once it is back. */
export const removeCamera = (camera: CameraInUse) =>
  changeAtCloud(
    camera.network,
    (groupId) => deleteIpc(groupId, camera.ipcMac),
    async () => (await isCameraOnline(camera)) === undefined,
  );
