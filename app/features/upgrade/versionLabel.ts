/** The part before the comma of "VU_3.0(1)B11P55, Release(06181507)". */
export const versionLabel = (version = '') => version.split(',')[0] ?? '';

/** "B11P55", which tells two versions of one device apart. */
export const shortVersion = (version?: string) =>
  /B\d+P\d+\w*$/.exec(versionLabel(version))?.[0] ?? versionLabel(version);

/** Returns the generation, the patch and, if it is named, the release build. Empty if the version can't be read. */
const numbersOf = (version: string) =>
  (/(\d+)P(\d+)(?:.*Release\((\d+))?/.exec(version) ?? []).slice(1).filter(Boolean).map(Number);

/** Returns whether a device has the wanted version or a later one. False if a version can't be read. */
export const hasVersion = (version: string, wantedVersion: string): boolean => {
  if (version === wantedVersion) return true;
  const [versionNumbers, wantedNumbers] = [version, wantedVersion].map(numbersOf) as [number[], number[]];
  if (!versionNumbers.length || !wantedNumbers.length) return false;
  const differingIndex = wantedNumbers.findIndex((number, index) => number !== (versionNumbers[index] ?? number));
  return differingIndex < 0 || Number(versionNumbers[differingIndex]) > Number(wantedNumbers[differingIndex]);
};
