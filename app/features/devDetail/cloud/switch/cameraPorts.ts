import { type Tone, tones } from '#/components/theme';
import { Urls } from '#/core/constants/Urls';
import { navigate } from '#/core/navigation';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudRequest, cloudCall } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { portFaceOf } from '../../blocks/portFace';
import type { MapPort } from '../../blocks/portMapApi';

/** A port at which the cloud has found a camera or a video recorder. */
export type CameraPort = {
  /** "GigabitEthernet 0/3", and in short "Gi3". */
  interfaceGist: string;
  alias?: string;
  status?: string;
  /** "None" without a fault. */
  errorType?: string;
  speed?: string;
  /** "NVR" for a recorder. */
  deviceType?: string;
  ipOrMacAddress?: string;
};

const getCameraPorts = cloudCall(
  (sn: string): CloudRequest<{ ports: CameraPort[] }> => ({
    via: 'direct',
    method: 'GET',
    route: Urls.nimboPath.getSwitchCctvList2(sn),
    wait: 8000,
  }),
);

/** Returns the camera ports that have a link, or undefined if they can't be read. */
export const readCameras = async (network: NetworkRecord, sn: string): Promise<CameraPort[] | undefined> => {
  const reply = await callInTenant(network, () => getCameraPorts(sn));
  return reply.success ? (reply.ports ?? []).filter(({ status }) => status !== 'Down') : undefined;
};

/** Like `readCameras`, but returns [] if they can't be read. */
export const fetchCCTVData = async (network: NetworkRecord, sn: string): Promise<CameraPort[]> =>
  (await readCameras(network, sn)) ?? [];

/** Returns a port with the camera that the cloud has found there, if any. */
export const withCamera = (port: MapPort, cameras: CameraPort[] = []): CameraPort => {
  const { name = '', alias, status, speed } = port;
  const errorType = portFaceOf(port).state === 'fault' ? 'Blocked' : 'None';
  return (
    cameras.find(({ interfaceGist }) => interfaceGist === name) ?? {
      interfaceGist: name,
      alias,
      status,
      speed,
      errorType,
    }
  );
};

export const isFaulty = ({ errorType }: CameraPort) => errorType !== 'None';

/** A camera on a slow link may lose pictures. */
export const toneOf = (port: CameraPort): Tone => {
  if (isFaulty(port)) return 'danger';
  if (port.status === 'Down') return 'neutral';
  return port.speed === '10M' || port.speed === '100M' ? 'warning' : 'success';
};

export const stateOf = (port: CameraPort) => {
  if (isFaulty(port)) return 'Abnormal';
  return port.status === 'Down' ? 'Down' : 'Up';
};

export const colorOf = (port: CameraPort): string => tones[toneOf(port)].text;

export const shortName = (name: string): string =>
  name.replace('TenGigabitEthernet ', 'Te').replace('GigabitEthernet ', 'Gi').replace('FastEthernet ', 'Fa');

type PortPageParams = { network: NetworkRecord; sn: string; deviceName: string; device: DeviceRecord };

export const openPort = (port: CameraPort, params: PortPageParams) =>
  navigate('SwitchPortDetailEn', {
    ...params,
    item: { ...port, name: port.interfaceGist },
    portStatus: stateOf(port),
    portImageColor: colorOf(port),
  });
