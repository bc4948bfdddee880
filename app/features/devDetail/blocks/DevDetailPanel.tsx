import { SwitchPanel } from '#/components/switch/SwitchPanel';
import type { ShownPlace, ShownPort } from '#/model/switch/panelRows';
import { isPort, type PanelPlace, type SwitchSlot } from '#/services/switch/SwitchPort';
import { PanelCard, type PanelHead } from './PanelCard';

/** A board whose places are ready to be shown, as `formateSwitchPortInfo` makes them. */
export type ShownSlot = Omit<SwitchSlot, 'data'> & { data: ShownPlace[][] };

export type PanelProps = PanelHead & {
  portList: ShownSlot[];
  /** Ports can be chosen; without it the panel is only looked at. */
  onPortPress?: (port: ShownPort) => void;
  /** The number (`port`) of the one that is. */
  chosen?: number;
};

/** A board's rows with the chosen port marked. */
export const withChosenPlace = (rows: ShownPlace[][], chosen: number | undefined): ShownPlace[][] =>
  rows.map((row) =>
    row.map((place) =>
      isPort(place as PanelPlace) ? { ...(place as ShownPort), isCheck: place.port === chosen } : place,
    ),
  );

/** The front panel of a switch that has one. */
export function DevDetailPanel({ portList, onPortPress, chosen, ...head }: PanelProps) {
  const rows = portList[0]?.data ?? [];
  return (
    <PanelCard {...head} rows={rows}>
      <SwitchPanel rows={withChosenPlace(rows, chosen)} onPress={onPortPress} chooses={!!onPortPress} />
    </PanelCard>
  );
}
