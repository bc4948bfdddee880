import type { ReactNode } from 'react';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { DevDetailMeshLink } from '../blocks/DevDetailMeshLink';
import { DevDetailRadio } from '../blocks/DevDetailRadio';
import { DeviceFrame } from '../common/DeviceFrame';
import type { DevicePage } from '../common/devicePage';
import { useDevice } from '../common/useDevice';
import { clientsOf } from './clientsOf';
import { hasMesh, Mesh } from './Mesh';
import { PortsAndLines, useGateway } from './PortsAndLines';

/** Returns only the clients of the page's device. */
export type OwnClients = <Client extends StaInfo>(allClients: Client[]) => Client[];

/** The first router of a home, with its ports and Internet lines. */
function FirstRouter({ page, clients }: Props) {
  const { data } = useGateway(page);
  return (
    <>
      {clients((allClients) => clientsOf(allClients, page.item.serialNumber, data?.config))}
      <PortsAndLines page={page} />
    </>
  );
}

type Props = { page: DevicePage; clients: (ownClients: OwnClients) => ReactNode };

/**
 * The page of a home's router, or of a node that extends its Wi-Fi: clients, radios, and either the router's ports or
 * the node's link. `clients` draws the clients; it gets a function that picks those of this device.
 */
export default function HomeRouterPage({ page, clients }: Props) {
  const { network, fromNimbo, item } = page;
  const { serialNumber, devMode } = item;
  const { devType } = transformDeviceInfo(item, fromNimbo);
  const { onlineStatus } = useDevice(page).data ?? item;
  return (
    // A broken node can be removed, but not the first router: it is the home itself.
    <DeviceFrame page={page} mayRemove={devMode === 'wirelessBridge' && onlineStatus !== 'ON'}>
      {devMode === 'wirelessBridge' ? <DevDetailMeshLink {...{ network, fromNimbo, item }} /> : null}
      {devMode === 'ROUTER' ? (
        <FirstRouter page={page} clients={clients} />
      ) : (
        // `clientsOf` leaves out the maker's own devices, but not the clients of other nodes.
        clients((allClients) => clientsOf(allClients, serialNumber).filter(({ sn }) => sn === serialNumber))
      )}
      {/* The frame shows this only while the device is online. */}
      <DevDetailRadio {...{ network, fromNimbo, item }} deviceInfo={{ devType, online: 'ON' }} />
      {hasMesh(page) ? <Mesh page={page} /> : null}
    </DeviceFrame>
  );
}
