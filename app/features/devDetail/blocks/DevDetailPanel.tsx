import { SwitchPanel } from '#/components/switch/SwitchPanel';
import type { ShownPort, ShownSocket } from '#/model/switch/panelRows';
import { isPort, type PanelSocket, type SwitchSlot } from '#/services/switch/SwitchPort';
import { PanelCard, type PanelHead } from './PanelCard';

/** A board with its places as `formateSwitchPortInfo` returns them. */
export type ShownSlot = Omit<SwitchSlot, 'data'> & { data: ShownSocket[][] };

export type PanelProps = PanelHead & {
  portList: ShownSlot[];
  /** Without it, ports can't be chosen. */
  onPortPress?: (port: ShownPort) => void;
  /** The `port` of the chosen port. */
  chosen?: number;
};

/** Returns a board's rows with the chosen port marked. `chosenNumber`: its `port`. */
export const withChosenPlace = (rows: ShownSocket[][], chosenNumber: number | undefined): ShownSocket[][] =>
  rows.map((row) =>
    row.map((socket) =>
      isPort(socket as PanelSocket) ? { ...(socket as ShownPort), isCheck: socket.port === chosenNumber } : socket,
    ),
  );

/** The front panel of a switch with a single board. */
export function DevDetailPanel({ portList, onPortPress, chosen, ...head }: PanelProps) {
  const rows = portList[0]?.data ?? [];
  return (
    <PanelCard {...head} rows={rows}>
      <SwitchPanel rows={withChosenPlace(rows, chosen)} onPress={onPortPress} chooses={!!onPortPress} />
    </PanelCard>
  );
}
