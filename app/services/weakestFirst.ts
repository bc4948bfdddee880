type WirelessClient = { rssi?: string | number };

const signalOf = ({ rssi }: WirelessClient) => {
  const value = Number.parseInt(`${rssi}`, 10);
  return Number.isNaN(value) ? Number.POSITIVE_INFINITY : value;
};

/** Sorts clients by their signal. Clients without a signal come last. */
export const weakestFirst = (a: WirelessClient, b: WirelessClient): number => {
  const signal = signalOf(a);
  const otherSignal = signalOf(b);
  return signal === otherSignal ? 0 : signal - otherSignal;
};
