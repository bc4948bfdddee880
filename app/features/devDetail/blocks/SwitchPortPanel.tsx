import { PortMap, type PortMapProps } from './PortMap';
import { getSwitchModel, getSwitchPorts } from './portMapApi';
import { placeSwitchPorts } from './portPlaces';

/** The front panel of a switch on its international page. */
export const SwitchPortPanel = (props: PortMapProps) => (
  <PortMap {...props} readPorts={getSwitchPorts} readLayout={getSwitchModel} arrange={placeSwitchPorts} />
);
