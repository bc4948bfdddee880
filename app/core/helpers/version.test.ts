import { judgeNewVersion, judgeNewVersionRealse } from './version';

test.each([
  ['X32P4, Release(06182818)', 32],
  ['VU_3.0(1)B11P255, Release(10181517)', 11],
  ['KUMA_1.61P2', 61],
  ['P7', 0],
  ['', 0],
  [undefined, 0],
])('%s is of generation %p', (version, generation) => {
  expect(judgeNewVersion(version, generation || 1)).toBe(generation > 0);
  expect(judgeNewVersion(version, generation + 1)).toBe(false);
});

test('release builds compare as numbers', () => {
  const version = 'X32P4, Release(06182818)';
  const builds = ['06181507', '06182818', '06182819', '10000000'];
  expect(builds.map((build) => judgeNewVersionRealse(version, build))).toEqual([true, true, false, false]);
  expect(judgeNewVersionRealse('X32P4', '0')).toBe(false);
});
