import { useRef } from 'react';
import { CompareTwoObj } from '#/core/helpers/data';

/**
 * Returns a function that calls `follow`, unless the user has edited the form since the save began: a save may wait
 * minutes for the devices. `formValues`: they tell whether he has.
 */
export const useUnlessEdited = <T>(follow: (result: T) => void, ...formValues: unknown[]) => {
  const latest = useRef(formValues);
  latest.current = formValues;
  return (result: T): void => {
    if (formValues.every((value, index) => CompareTwoObj(value, latest.current[index]))) follow(result);
  };
};
