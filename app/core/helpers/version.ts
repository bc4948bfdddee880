// A firmware text reads like "VU_3.0(1)B11P55, Release(06181507)": generation 11, patch 55, and the release build.

/** Whether the firmware is of this generation or a newer one; false when it cannot be read. */
export const judgeNewVersion = (version: string | null | undefined, generation: number): boolean => {
  const [, ownGeneration] = /(\d+)P\d+\s*$/.exec(String(version ?? '').split(',')[0] ?? '') ?? [];
  return !!ownGeneration && Number(ownGeneration) >= generation;
};

/** Whether the firmware is of this release build ("06181507") or a later one; false when it names none. */
export const judgeNewVersionRealse = (version: string | null | undefined, release: string): boolean => {
  const [, ownRelease] = /Release\((\d+)/.exec(String(version ?? '')) ?? [];
  return !!ownRelease && Number(ownRelease) >= Number(release);
};
