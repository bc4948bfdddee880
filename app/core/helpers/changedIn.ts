import { CompareTwoObj } from './data';

/** Returns the fields of `after` that differ from `before`. */
export const changedIn = <T extends object>(after: T, before: T): Partial<T> =>
  Object.fromEntries(
    Object.entries(after).filter(([name, value]) => !CompareTwoObj(value, before[name as keyof T])),
  ) as Partial<T>;
