import logos from './makerLogos.json';

/**
 * The logo of a maker of phones, computers and the like, as an outline on a field of 24 by 24, by what the cloud calls him.
 * `makers.json` names them; each is a trademark of its maker.
 */
export const logoFactory: Record<string, string | undefined> = logos;
