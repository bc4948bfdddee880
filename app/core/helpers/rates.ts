import { numberText } from '#/core/text/I18n';

const scale = [
  [1e9, 'Gbps'],
  [1e6, 'Mbps'],
  [1e3, 'Kbps'],
] as const;

/** What a device tells of a line's traffic, in bit/s: "4567" or "12.3Mbps". */
export const bitsOf = (told: unknown): number => {
  const [, count, unit = ''] = /([\d.]+)\s*([KMG]?)/i.exec(`${told ?? ''}`) ?? [];
  return Math.round(Number(count ?? 0) * ({ K: 1e3, M: 1e6, G: 1e9 }[unit.toUpperCase()] ?? 1)) || 0;
};

/** As a number and its unit: 12.3 and "Mbps". */
export const rateOf = (bits: number) => {
  const [size, unit] = scale.find(([least]) => bits >= least) ?? [1, 'bps'];
  const value = bits / size;
  return { value: value < 100 ? Math.round(value * 10) / 10 : Math.round(value), unit };
};

export const rateText = (bits: number): string => {
  const { value, unit } = rateOf(bits);
  return `${numberText(value)} ${unit}`;
};

/** The rate of a wireless link, whose units count 1024 each: "12.3Mbps". */
export const getFlowRate = (bytesPerSecond: number): string => {
  const bits = bytesPerSecond * 8;
  if (bits < 1024) return `${Math.round(bits)}bps`;
  return bits < 1048576 ? `${numberText(bits / 1024, 1)}Kbps` : `${numberText(bits / 1048576, 1)}Mbps`;
};

/** Bit/s through one line to the Internet, or through all of them. */
export type Rate = { up: number; down: number };

export const totalOf = (rates: Rate[]): Rate =>
  rates.reduce((sum, { up, down }) => ({ up: sum.up + up, down: sum.down + down }), { up: 0, down: 0 });
