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

/** What the screens read of a network's cameras and recorders: a write renews all of it. */
export const cameraKey = ({ lnid }: NetworkRecord) => ['netCameras', lnid] as const;

/** Who tells of a camera. The switches see its cable, a recorder its pictures: one that has frozen is online for them alone. */
export type CameraSource = 'traffic' | 'recorders';

/** Without `sn` nobody knows which switch it hangs on. */
export type Camera = {
  source: CameraSource;
  mac: string;
  name: string;
  isOnline: boolean;
  sn: string;
  port: string;
  portId: string | number;
};

type Known = Pick<Camera, 'source' | 'mac' | 'name' | 'isOnline'>;

const placed = ({ sn = '', port = '', portId = '' }: AutoIpcRecord | NvrIpcRecord, known: Known): Camera => ({
  ...known,
  sn,
  port,
  portId,
});

const fromTraffic = (camera: AutoIpcRecord) => {
  const { ipcMac: mac = '', ipcAliasName, ipcName, portStatus = '' } = camera;
  const name = ipcAliasName || ipcName || macText(mac);
  return placed(camera, { source: 'traffic', mac, name, isOnline: /up/i.test(portStatus) });
};

const fromRecorder = (camera: NvrIpcRecord) => {
  const { mac = '', ipcAliasName, channelName, online } = camera;
  const name = ipcAliasName || channelName || macText(mac);
  return placed(camera, { source: 'recorders', mac, name, isOnline: !!online });
};

/** Whoever is dark is looked for first. */
const offlineFirst = (cameras: Camera[]) => cameras.sort((a, b) => Number(a.isOnline) - Number(b.isOnline));

/** What the last recognition has found. */
export const readCamerasByTraffic = async (network: NetworkRecord): Promise<Camera[]> => {
  const { list } = await atCloud(network, getIpcByFlow);
  return offlineFirst(demandList(list).map(fromTraffic));
};

/** By the address of their recorder. Recorders that the cloud is not connected to are missing. */
export const readCamerasByRecorder = async (network: NetworkRecord): Promise<Map<string, Camera[]>> => {
  const { ipcList } = await atCloud(network, getIpcByNvr);
  const lists = Object.entries(demandDocument(ipcList));
  return new Map(lists.map(([address, cameras]) => [address, offlineFirst((cameras ?? []).map(fromRecorder))]));
};

const POLL_INTERVAL_MS = 3000;

/** Has the cloud look for cameras in the network's traffic. What it has found by the end can be read in any case. */
export const recogniseCameras = async (network: NetworkRecord, stopFlag: StopFlag) => {
  await atCloud(network, triggerRecognizeIpcByFlow);
  const hasEnded = () => callInTenant(network, () => getRecognizeIpcByFlow(network.nimboGroupId));
  await poll(hasEnded, ({ success }) => success, { every: POLL_INTERVAL_MS, tries: 5, stopFlag });
};
