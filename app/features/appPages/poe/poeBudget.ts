/** Usual consumers, in watts at the switch's port. */
export const consumers = { ap: 13, fastAp: 22, camera: 7, turningCamera: 25, phone: 5, bridge: 9 } as const;

export type Consumer = keyof typeof consumers;
export type Counts = Partial<Record<Consumer, number>>;

/** Long cables lose power and devices start together, so a tenth is kept free. */
const RESERVE_FACTOR = 1.1;

/** Power standards, by the most watts that a port supplies. */
const standards: [maxWatts: number, name: string][] = [
  [15.4, '802.3af'],
  [30, '802.3at'],
  [60, '802.3bt'],
];

/**
 * Returns how many ports and watts a switch needs for these devices, and the power standard for the one that draws
 * most.
 */
export const poeBudget = (counts: Counts) => {
  const usedConsumers = (Object.keys(consumers) as Consumer[]).filter((name) => counts[name]);
  const totalWatts = usedConsumers.reduce((watts, name) => watts + consumers[name] * (counts[name] ?? 0), 0);
  const largest = Math.max(0, ...usedConsumers.map((name) => consumers[name]));
  return {
    ports: usedConsumers.reduce((count, name) => count + (counts[name] ?? 0), 0),
    watts: Math.ceil(totalWatts * RESERVE_FACTOR),
    standard: (largest && standards.find(([maxWatts]) => largest <= maxWatts)?.[1]) || '',
  };
};
