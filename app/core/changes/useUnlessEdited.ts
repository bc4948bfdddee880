import { useRef } from 'react';
import { CompareTwoObj } from '#/core/helpers/data';

/**
 * Returns a function that calls `follow`, unless the user has edited the form since the save began: a save may wait minutes for
 * the devices. `wish`: the form's values.
 */
export const useUnlessEdited = <T>(follow: (result: T) => void, ...wish: unknown[]) => {
  const latest = useRef(wish);
  latest.current = wish;
  return (result: T): void => {
    if (wish.every((value, index) => CompareTwoObj(value, latest.current[index]))) follow(result);
  };
};
