import { CHASSIS_SWITCH_MODELS } from './models';

/** A port's place on the front panel of a managed switch; null for a gap. `lpid` is the switch's own number, from 0. */
export type FepSocket = { ifname: string; lpid: number; isFibre: boolean } | null;

const MAX_COPPER_PORTS_IN_ONE_ROW = 8;
const FIBRE_PORTS_IN_ONE_ROW = 2;
const FIBRE_PORTS_IN_TWO_ROWS = 4;

/**
 * Returns the sockets on the front of a managed switch, or of a board in a chassis, row by row; `null` is a gap before
 * the fibre ports. Large switches have two rows: odd ports above even ones. The number of copper ports is at the end of
 * the model's name. On a board, `slot` is its place in the chassis, and `first` the number of its first port.
 */
export const fepPanel = (
  model: string,
  { slot = '', first = 0 }: { slot?: string; first?: number } = {},
): FepSocket[][] => {
  const copperCount = Number(/\d+/.exec(model)?.[0]) % 100 || MAX_COPPER_PORTS_IN_ONE_ROW;
  const hasTwoRows = copperCount > MAX_COPPER_PORTS_IN_ONE_ROW;
  const fibreCount = hasTwoRows ? FIBRE_PORTS_IN_TWO_ROWS : FIBRE_PORTS_IN_ONE_ROW;

  const portOf = (number: number): FepSocket => {
    const isFibre = number > copperCount;
    return { ifname: `Gi${slot && `${slot}/`}${number}${isFibre ? 'F' : ''}`, lpid: first + number - 1, isFibre };
  };
  const rowOf = (numbers: number[]) => [
    ...numbers.filter((number) => number <= copperCount).map(portOf),
    null,
    ...numbers.filter((number) => number > copperCount).map(portOf),
  ];
  const numbers = Array.from({ length: copperCount + fibreCount }, (_, index) => index + 1);
  if (!hasTwoRows) return [rowOf(numbers)];
  return [rowOf(numbers.filter((number) => number % 2 === 1)), rowOf(numbers.filter((number) => number % 2 === 0))];
};

export const isChassis = (model: string) => CHASSIS_SWITCH_MODELS.includes(model);
