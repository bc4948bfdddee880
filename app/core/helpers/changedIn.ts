import { CompareTwoObj } from './data';

/** The fields that differ from what was there before. */
export const changedIn = <T extends object>(now: T, before: T): Partial<T> =>
  Object.fromEntries(
    Object.entries(now).filter(([name, value]) => !CompareTwoObj(value, before[name as keyof T])),
  ) as Partial<T>;
