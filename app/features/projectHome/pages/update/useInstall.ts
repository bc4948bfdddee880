import { useEffect, useRef, useState } from 'react';
import { installRelease, type Release } from './release';

/** Installing a version: how far it has come, and why it failed. */
export const useInstall = (release: Release | undefined) => {
  const [percent, setPercent] = useState<number>();
  const [error, setError] = useState('');
  const open = useRef(true);
  useEffect(() => {
    open.current = true;
    return () => {
      open.current = false;
    };
  }, []);
  const start = async () => {
    if (!release) return;
    setError('');
    setPercent(0);
    try {
      await installRelease(release, (next) => open.current && setPercent(next));
    } catch (failure) {
      if (open.current) setError((failure as Error).message);
    }
    if (open.current) setPercent(undefined);
  };
  return { percent, error, start };
};
