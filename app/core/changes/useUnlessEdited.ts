import { useRef } from 'react';
import { CompareTwoObj } from '#/core/helpers/data';

/**
 * The devices may take minutes until a change can go out, and the user may edit on meanwhile. Then the form stays for what it
 * hasn't sent. `wish`: what the form holds.
 */
export const useUnlessEdited = <T>(follow: (result: T) => void, ...wish: unknown[]) => {
  const latest = useRef(wish);
  latest.current = wish;
  return (result: T): void => {
    if (wish.every((one, at) => CompareTwoObj(one, latest.current[at]))) follow(result);
  };
};
