import { useEffect, useState } from 'react';
import { Screen } from './Screen';
import { Skeleton } from './Skeleton';

/** Without it, the skeleton would flash when the code comes quickly. */
const SKELETON_DELAY_MS = 150;

/** Shown while a screen's code is loading. */
export function Coming() {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), SKELETON_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  return <Screen>{isLate ? <Skeleton /> : null}</Screen>;
}
