const numberOf = (ip: string) => ip.split('.').reduce((sum, part) => sum * 256 + Number(part), 0);

/** Returns the address `steps` after `ip`. */
export const addressAfter = (ip: string, steps: number): string =>
  [24, 16, 8, 0].map((shift) => ((numberOf(ip) + steps) >>> shift) & 255).join('.');

/** Counts the addresses from `first` to `last`, both included. */
export const countAddresses = (first: string, last: string): number => numberOf(last) - numberOf(first) + 1;
