/**
 * What a form has to be compared with: how it began. Where it says that again after a try that said something else, the gateway
 * may have taken that one, and gets this as a change. `tried`: what the form has sent.
 */
export const formBaseline = <T>(form: T, before: T, tried: T[]): T => {
  if (typeof before !== 'object' || !before) {
    const others = form === before ? tried.filter((one) => one !== undefined && one !== before) : [];
    return others.length ? (others[0] as T) : before;
  }
  const entries = Object.keys(before).map((name) => {
    const key = name as keyof T;
    return [
      name,
      formBaseline(
        form[key],
        before[key],
        tried.map((one) => one[key]),
      ),
    ];
  });
  return (Array.isArray(before) ? entries.map(([, entry]) => entry) : Object.fromEntries(entries)) as T;
};
