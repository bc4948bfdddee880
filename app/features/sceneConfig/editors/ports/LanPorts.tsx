import type { PanelCell } from '#/components/device/PortPanel';
import { PortPanel } from '#/components/device/PortPanel';
import { I18n } from '#/core/text/I18n';
import { portLines } from './PortCard';

type LanPort = {
  /** The number in its name, such as "LAN1". */
  id: number;
  isChosen: boolean;
  /** Another item has it. */
  isTaken: boolean;
  /** A device that the cloud manages is connected to it. */
  isManaged: boolean;
  /** It is used for something else. */
  isReserved?: boolean;
};

type Props = { ports: LanPort[]; onPress: (position: number) => void };

const wordsOf = ({ isManaged, isTaken }: LanPort) => {
  if (isManaged) return I18n.t('renderPortSelector.onlineTolvarDevice');
  return isTaken ? I18n.t('renderPortSelector.onlineOtherBusiness') : undefined;
};

const lineOf = ({ isManaged, isTaken }: LanPort) => {
  if (isManaged) return portLines.managed;
  return isTaken ? portLines.taken : undefined;
};

/**
 * Draws a gateway's LAN ports for the user to choose from. Ports that are used otherwise can't be pressed, and a
 * coloured line says by what.
 */
export function LanPorts({ ports, onPress }: Props) {
  const names = ports.map(({ id }) => `LAN${id}`);
  const cells = ports.map((port, index): PanelCell => {
    const isClosed = port.isManaged || port.isTaken || port.isReserved;
    return {
      name: names[index] ?? '',
      state: 'free',
      chosen: port.isChosen,
      faint: isClosed && !port.isChosen,
      disabled: isClosed,
      line: lineOf(port),
      label: wordsOf(port),
    };
  });
  return <PortPanel rows={[cells]} onPress={(name) => onPress(names.indexOf(name))} />;
}
