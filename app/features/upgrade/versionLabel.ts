/** "VU_3.0(1)B11P55, Release(06181507)" is known by what stands before the comma. */
export const versionLabel = (version = '') => version.split(',')[0] ?? '';
