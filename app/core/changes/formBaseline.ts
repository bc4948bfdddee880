/**
 * Returns the values to compare a form with, usually the initial ones. If an earlier attempt sent another value and the
 * user has typed the initial one back, returns the attempt's value: the device may have stored it. `triedForms`: what
 * the form has sent.
 */
export const formBaseline = <T>(form: T, before: T, triedForms: T[]): T => {
  if (typeof before !== 'object' || !before) {
    if (form !== before) return before;
    const sentValue = triedForms.find((value) => value !== undefined && value !== before);
    return sentValue === undefined ? before : sentValue;
  }
  const baselineOf = (name: string) => {
    const key = name as keyof T;
    const triedValues = triedForms.map((triedForm) => triedForm[key]);
    return formBaseline(form[key], before[key], triedValues);
  };
  const names = Object.keys(before);
  if (Array.isArray(before)) return names.map(baselineOf) as T;
  return Object.fromEntries(names.map((name) => [name, baselineOf(name)])) as T;
};
