import { type Tone, tones } from '#/components/theme';
import { Urls } from '#/core/constants/Urls';
import { navigate } from '#/core/navigation';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cloudCall, type Row } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';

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
  (sn: string): Row<{ ports: CameraPort[] }> => ({
    via: 'direct',
    method: 'GET',
    route: Urls.nimboPath.getSwitchCctvList2(sn),
    wait: 8000,
  }),
);

/** Those with a link. None when they can't be read. */
export const fetchCCTVData = async (network: NetworkRecord, sn: string): Promise<CameraPort[]> => {
  const { success, ports = [] } = await callInTenant(network, () => getCameraPorts(sn));
  return success ? ports.filter(({ status }) => status !== 'Down') : [];
};

export const isFaulty = ({ errorType }: CameraPort) => errorType !== 'None';

/** A camera on a slow link may lose pictures. */
export const toneOf = (port: CameraPort): Tone => {
  if (isFaulty(port)) return 'danger';
  if (port.status === 'Down') return 'neutral';
  return port.speed === '10M' || port.speed === '100M' ? 'warning' : 'success';
};

export const colorOf = (port: CameraPort): string => tones[toneOf(port)].text;

export const shortName = (name: string): string =>
  name.replace('TenGigabitEthernet ', 'Te').replace('GigabitEthernet ', 'Gi').replace('FastEthernet ', 'Fa');

type Place = { network: NetworkRecord; sn: string; deviceName: string };

export const openPort = (port: CameraPort, place: Place) =>
  navigate('SwitchPortDetailEn', {
    ...place,
    item: { ...port, name: port.interfaceGist },
    portStatus: isFaulty(port) ? 'Abnormal' : port.status === 'Down' ? 'Down' : 'Up',
    portImageColor: colorOf(port),
  });
