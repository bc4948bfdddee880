import logos from './makerLogos.json';

/**
 * Logos of makers as SVG paths of 24 by 24, by the cloud's names for the makers. `makers.json` lists them; each is a
 * trademark of its maker.
 */
export const logoFactory: Record<string, string | undefined> = logos;
