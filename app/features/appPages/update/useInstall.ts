import { useEffect, useRef, useState } from 'react';
import { installRelease, type Release } from './release';

/**
 * Lets a page install a version of the application. `start` begins, `percent` is the progress while it runs, and
 * `error` says why it has failed. Closing the page or turning to another version ends it.
 */
export const useInstall = (release: Release | undefined) => {
  const [percent, setPercent] = useState<number>();
  const [error, setError] = useState('');
  const currentRun = useRef<AbortController>(undefined);
  const version = release?.version;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the installation is that of one version
  useEffect(() => () => currentRun.current?.abort(), [version]);
  const start = async () => {
    if (!release) return;
    const run = new AbortController();
    currentRun.current = run;
    setError('');
    setPercent(0);
    try {
      await installRelease(release, setPercent, run.signal);
    } catch (failure) {
      if (!run.signal.aborted) setError((failure as Error).message);
    }
    setPercent(undefined);
  };
  return { percent, error, start };
};
