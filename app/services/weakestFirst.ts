type Heard = { rssi?: string | number };

const signal = ({ rssi }: Heard) => {
  const value = Number.parseInt(`${rssi}`, 10);
  return Number.isNaN(value) ? Number.POSITIVE_INFINITY : value;
};

/** Sorts clients by their signal. Clients without a signal come last. */
export const weakestFirst = (a: Heard, b: Heard): number => {
  const firstSignal = signal(a);
  const other = signal(b);
  return firstSignal === other ? 0 : firstSignal - other;
};
