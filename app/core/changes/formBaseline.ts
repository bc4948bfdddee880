/**
 * Returns the values to compare a form with, usually the initial ones. If an earlier attempt sent another value and the user
 * has typed the initial one back, returns the attempt's value: the device may have stored it. `tried`: what the form has sent.
 */
export const formBaseline = <T>(form: T, before: T, tried: T[]): T => {
  if (typeof before !== 'object' || !before) {
    const otherItems = form === before ? tried.filter((item) => item !== undefined && item !== before) : [];
    return otherItems.length ? (otherItems[0] as T) : before;
  }
  const entries = Object.keys(before).map((name) => {
    const key = name as keyof T;
    return [
      name,
      formBaseline(
        form[key],
        before[key],
        tried.map((item) => item[key]),
      ),
    ];
  });
  return (Array.isArray(before) ? entries.map(([, entry]) => entry) : Object.fromEntries(entries)) as T;
};
