import { useRef } from 'react';
import { CompareTwoObj } from '#/core/helpers/data';

/**
 * Returns `follow` for the end of a save. It does nothing if the user has edited the form since: a save may wait minutes for
 * the devices. `wish`: the form's values.
 */
export const useUnlessEdited = <T>(follow: (result: T) => void, ...wish: unknown[]) => {
  const latest = useRef(wish);
  latest.current = wish;
  return (result: T): void => {
    if (wish.every((one, at) => CompareTwoObj(one, latest.current[at]))) follow(result);
  };
};
