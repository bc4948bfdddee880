/*
 * These tests run the update check, the installation and its hook against a simulated cloud, with
 * the phone's installer replaced by a spy, so that the calls to it show whether a package got
 * through. The checks on disk tell whether a refused or aborted download has left its file behind.
 * The last test closes the simulator, so tests that need its answers must stand before it.
 */
import { createHash } from 'node:crypto';
import { act, renderHook } from '@testing-library/react-native';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { appInstaller } from '#/platform/appInstaller';
import { files } from '#/platform/files';
import { getAppVersion } from '#/platform/phone';
import { useSimulator } from '#/testing/simulator';
import { checkKorimoUpdate, installRelease, type Release } from './release';
import { useInstall } from './useInstall';

const sim = useSimulator();
/**
 * The simulator's package must consist of these two characters, or the final installation of the
 * first test would fail its hash check.
 */
const sha256 = createHash('sha256').update('PK').digest('hex');

test('only the package that was announced is installed', async () => {
  const install = jest.spyOn(appInstaller, 'install').mockResolvedValue();
  const url = `${sim.url}/pages/files/app.apk`;
  // In order: a well-formed hash with its first digit changed, no hash, plain HTTP outside the
  // cloud, and an address without the package. The second and third are refused before a download
  // starts.
  const attempts = [
    { version: '2.0', url, sha256: sha256.replace(/^./, (digit) => (digit === '0' ? '1' : '0')) },
    { version: '2.0', url },
    { version: '2.0', url: 'http://example.com/app.apk', sha256 },
    { version: '2.0', url: `${sim.url}/cloud4/nothing`, sha256 },
  ];
  for (const attempt of attempts) await expect(installRelease(attempt, () => {})).rejects.toThrow();
  expect(install).not.toHaveBeenCalled();
  // The first attempt did download to this path, so the file is gone because `installRelease`
  // removes it on failure.
  expect(await files.exists(`${files.cacheFolder}update-2.0.apk`)).toBe(false);
  await installRelease({ version: '2.0', url, sha256 }, () => {});
  expect(install).toHaveBeenCalledWith(`${files.cacheFolder}update-2.0.apk`);
});

test('a version that is postponed during its download is not installed', async () => {
  const install = jest.spyOn(appInstaller, 'install').mockClear();
  const release = { version: '3.0', url: `${sim.url}/pages/files/app.apk`, sha256 };
  const { result, rerender } = renderHook(useInstall, { initialProps: release as Release | undefined });
  let end: Promise<void> | undefined;
  act(() => {
    end = result.current.start();
  });
  // The version turns from "3.0" to undefined, so the hook's effect cleans up and aborts the run.
  rerender(undefined);
  await act(async () => end);
  // `start` drops the failure of an aborted run, so the page shows no error.
  expect(result.current).toMatchObject({ percent: undefined, error: '' });
  expect(install).not.toHaveBeenCalled();
  expect(await files.exists(`${files.cacheFolder}update-3.0.apk`)).toBe(false);
});

test('without an answer from the cloud the application does not count as up to date', async () => {
  expect(await checkKorimoUpdate()).toEqual({ hasNew: false, success: true });
  // The stored announcement is now newer than the running version. The check must still not report
  // it, because `homeData` stays the same object when the cloud doesn't answer.
  store.dispatch(appActions.setHomeData({ upgradeControl: { version: `${getAppVersion()}.1` } }));
  await sim.close();
  expect(await checkKorimoUpdate()).toMatchObject({ hasNew: false, success: false });
});
