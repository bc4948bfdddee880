import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { DeviceListQuery } from '#/model/devices/DeviceListQuery';
import { getDevicesList } from '#/model/devices/getDevicesList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Camera } from './cameras';

/**
 * Returns a function that names a camera's place: "Floor 2 switch, port 16", or the serial number until the name is
 * read.
 */
export const usePlaces = (network: NetworkRecord) => {
  const { data } = useRead(['switchNames', network.lnid], async () => {
    const query: DeviceListQuery = { page: 1, perPage: 1000, workRole: 'switchLayer' };
    const { deviceList } = await getDevicesList(network, true, query);
    const names = deviceList.map((device) => [device.serialNumber, transformDeviceInfo(device).devname] as const);
    return { names: new Map(names) };
  });
  return ({ sn, portId }: Pick<Camera, 'sn' | 'portId'>): string =>
    I18n.t('ipc.place', { name: data?.names.get(sn) ?? sn, port: Number(portId) + 1 });
};

export type PlaceText = ReturnType<typeof usePlaces>;
