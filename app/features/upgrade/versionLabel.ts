/** The part before the comma of "VU_3.0(1)B11P55, Release(06181507)". */
export const versionLabel = (version = '') => version.split(',')[0] ?? '';

/** "B11P55", which tells two versions of one device apart. */
export const shortVersion = (version?: string) =>
  /B\d+P\d+\w*$/.exec(versionLabel(version))?.[0] ?? versionLabel(version);

/** Returns the generation, patch and release build as a text that sorts by age, or '' if the version can't be read. */
const ageOf = (version: string) => {
  const [, ...numbers] = /(\d+)P(\d+)(?:.*Release\((\d+))?/.exec(version) ?? [];
  return numbers.map((number = '') => number.padStart(10, '0')).join(' ');
};

/** Whether a device has the `wanted` version or a later one. */
export const hasVersion = (version: string, wanted: string): boolean =>
  version === wanted || (!!ageOf(wanted) && ageOf(version) >= ageOf(wanted));
