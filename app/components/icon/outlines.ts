import packageOutlines from './packageOutlines.json';

/**
 * Outlines on a field of 24 by 24. Most are Material Design Icons (https://pictogrammers.com/library/mdi/, Apache
 * License 2.0): to use one more, add its name to `outlineNames.json` and run `node scripts/fromPackages.mjs`.
 */
export const outlines = {
  ...packageOutlines,
  'port-copper-down': 'M9 20h6v-3h3v-3h2V5H4v9h2v3h3z',
  'port-copper-up': 'M9 4h6v3h3v3h2v9H4v-9h2V7h3z',
  'port-fibre': 'M3 7h18v10H3zm2 2v6h5V9zm9 0v6h5V9z',
};

export type OutlineName = keyof typeof outlines;
