import { CompareTwoObj } from './data';

/** Returns the fields of `now` that differ from `before`. */
export const changedIn = <T extends object>(now: T, before: T): Partial<T> =>
  Object.fromEntries(
    Object.entries(now).filter(([name, value]) => !CompareTwoObj(value, before[name as keyof T])),
  ) as Partial<T>;
