import { CompareTwoObj } from './data';

/** Returns the fields of `currentItem` that differ from `before`. */
export const changedIn = <T extends object>(currentItem: T, before: T): Partial<T> =>
  Object.fromEntries(
    Object.entries(currentItem).filter(([name, value]) => !CompareTwoObj(value, before[name as keyof T])),
  ) as Partial<T>;
