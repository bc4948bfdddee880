import { withUnit } from '#/core/text/I18n';

/** The lowest rate in bit/s, the size and the name of each unit: a port has 1000 Mbps, but 10 Gbps. */
const scale = [
  [1e10, 1e9, 'Gbps'],
  [1e6, 1e6, 'Mbps'],
  [1e3, 1e3, 'Kbps'],
] as const;

/** Reads a rate as devices report it, such as "4567" or "12.3Mbps". Returns bit/s. */
export const bitsOf = (reportedRate: unknown): number => {
  const [, count, unit = ''] = /([\d.]+)\s*([KMG]?)/i.exec(`${reportedRate ?? ''}`) ?? [];
  return Math.round(Number(count ?? 0) * ({ K: 1e3, M: 1e6, G: 1e9 }[unit.toUpperCase()] ?? 1)) || 0;
};

const unitFor = (bits: number) => scale.find(([least]) => bits >= least) ?? ([0, 1, 'bps'] as const);

/** Leaves as many digits as a user needs: 0.09, 12.3, 245. */
const roundRate = (value: number): number => {
  if (value >= 100) return Math.round(value);
  return Number(value.toFixed(value < 1 ? 2 : 1));
};

export const rateText = (bits: number): string => {
  const [, size, unit] = unitFor(bits);
  return withUnit(roundRate(bits / size), unit);
};

/** Returns both rates in the unit of the higher one: 1.4 and 0.09 with "Mbps". */
export const ratesInOneUnit = ({ up, down }: Rate) => {
  const [, size, unit] = unitFor(Math.max(up, down));
  return { up: roundRate(up / size), down: roundRate(down / size), unit };
};

/** Formats a port's speed, which switches report as "1000M" or "10G". Other texts, such as "Auto", stay. */
export const speedText = (speed = ''): string => {
  const bits = bitsOf(speed);
  return bits ? rateText(bits) : speed;
};

/** Formats the rate of a wireless link, whose units count 1024 each: "12.3 Mbps". */
export const getFlowRate = (bytesPerSecond: number): string => {
  const bits = bytesPerSecond * 8;
  if (bits < 1024) return withUnit(Math.round(bits), 'bps');
  return bits < 1048576 ? withUnit(bits / 1024, 'Kbps', 1) : withUnit(bits / 1048576, 'Mbps', 1);
};

/** Bit/s through one line to the Internet, or through all of them. */
export type Rate = { up: number; down: number };

export const totalOf = (rates: Rate[]): Rate =>
  rates.reduce((sum, { up, down }) => ({ up: sum.up + up, down: sum.down + down }), { up: 0, down: 0 });
