/*
 * Shows an access controller's ports by giving the general `PortMap` the matching reads and
 * arrangement, which replace any that the caller passes.
 */
import { PortMap, type PortMapProps } from './PortMap';
import { AcPortApi } from './portMapApi';
import { placeAcPorts } from './portPlaces';

const readPorts = (sn: string) => AcPortApi.getPortList({ sn });
const readLayout = (model: string) => AcPortApi.getAcModel({ model });

/** The front panel of an access controller. */
export const AcPortPanel = (props: PortMapProps) => (
  <PortMap {...props} readPorts={readPorts} readLayout={readLayout} arrange={placeAcPorts} />
);
