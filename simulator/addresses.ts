const numberOf = (ip: string) => ip.split('.').reduce((sum, part) => sum * 256 + Number(part), 0);

/** The address that lies so many places after another one. */
export const addressAfter = (ip: string, places: number): string =>
  [24, 16, 8, 0].map((shift) => ((numberOf(ip) + places) >>> shift) & 255).join('.');

/** How many addresses there are from one to another, both counted. */
export const countAddresses = (first: string, last: string): number => numberOf(last) - numberOf(first) + 1;
