import { CHASSIS_SWITCH_MODELS } from './models';

/** A port's place on the front panel of a managed switch; null for a gap. `lpid` is the switch's own number, from 0. */
export type FepPlace = { ifname: string; lpid: number; isFibre: boolean } | null;

const TWO_ROW_FIBRE_PORTS = 4;
const MAX_SINGLE_ROW_PORTS = 8;

/**
 * Returns the rows of a model's panel, or of a board in a chassis. The model's name ends with the number of copper
 * ports. Odd ports stand above even ones, fibre ports at the end. In a chassis the names begin with `slot`, and `first`
 * is the number of the board's first port.
 */
export const fepPanel = (
  model: string,
  { slot = '', first = 0 }: { slot?: string; first?: number } = {},
): FepPlace[][] => {
  const count = Number(/\d+/.exec(model)?.[0]) % 100 || MAX_SINGLE_ROW_PORTS;
  const place = (number: number): FepPlace => {
    const isFibre = number > count;
    return { ifname: `Gi${slot && `${slot}/`}${number}${isFibre ? 'F' : ''}`, lpid: first + number - 1, isFibre };
  };
  const numbers = Array.from(
    { length: count + (count > MAX_SINGLE_ROW_PORTS ? TWO_ROW_FIBRE_PORTS : 2) },
    (_, i) => i + 1,
  );
  const row = (portNumbers: number[]) => [
    ...portNumbers.filter((n) => n <= count).map(place),
    null,
    ...portNumbers.filter((n) => n > count).map(place),
  ];
  return count > MAX_SINGLE_ROW_PORTS
    ? [row(numbers.filter((n) => n % 2)), row(numbers.filter((n) => n % 2 === 0))]
    : [row(numbers)];
};

export const isChassis = (model: string) => CHASSIS_SWITCH_MODELS.includes(model);
