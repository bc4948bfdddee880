import { useEffect, useState } from 'react';
import { Screen } from './Screen';
import { Skeleton } from './Skeleton';

/** In milliseconds. What comes sooner would only make it flash. */
const PATIENCE = 150;

/** A whole screen whose code is on its way. */
export function Coming() {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), PATIENCE);
    return () => clearTimeout(timer);
  }, []);
  return <Screen>{isLate ? <Skeleton /> : null}</Screen>;
}
