/** The part before the comma of "VU_3.0(1)B11P55, Release(06181507)". */
export const versionLabel = (version = '') => version.split(',')[0] ?? '';

/** "B11P55", which tells two versions of one device apart. */
export const shortVersion = (version?: string) =>
  /B\d+P\d+\w*$/.exec(versionLabel(version))?.[0] ?? versionLabel(version);
