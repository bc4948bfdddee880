type Fields = Record<string, unknown>;

/** A place where a state isn't as it should be, and how it differs. `isLack`: something is missing there. */
export type Difference = { place: string; how: string; isLack?: boolean };

const MAX_SHOWN_LENGTH = 160;

const textOf = (value: unknown) => JSON.stringify(value) ?? 'nothing';
const isSame = (value: unknown, other: unknown) => value === other || textOf(value) === textOf(other);
const isFields = (value: unknown): value is Fields => !!value && typeof value === 'object' && !Array.isArray(value);
/** An empty list counts as nothing, because a read may create one. */
const isNothing = (value: unknown) => value === undefined || textOf(value).length === 2;

const shown = (value: unknown) => {
  const text = textOf(value);
  return text.length > MAX_SHOWN_LENGTH ? `${text.slice(0, MAX_SHOWN_LENGTH)}…` : text;
};

const nameOf = (value: unknown): string => {
  const { hostName, networkName, name, ssidName, account, mac } = isFields(value) ? value : {};
  return `${hostName ?? networkName ?? name ?? ssidName ?? account ?? mac ?? ''}`;
};

/** Compares devices, clients and networks by their ids, everything else by name. */
const isSameThing = (value: unknown, other: unknown) => {
  const [a, b] = [value, other].map((value) => {
    const { serialNumber, lnid, mac } = isFields(value) ? value : {};
    return serialNumber ?? lnid ?? mac ?? nameOf(value);
  });
  return isFields(value) && isFields(other) && a === b;
};

/** Returns the entries that the other list lacks. */
const without = (list: unknown[], other: unknown[], isAlike: typeof isSame) => {
  const left = [...other];
  return list.filter((value) => {
    const index = left.findIndex((candidate) => isAlike(value, candidate));
    if (index >= 0) left.splice(index, 1);
    return index < 0;
  });
};

/**
 * Returns what a list lacks, has too much or has changed in comparison with the expected one. The order doesn't count.
 */
const differencesBetweenLists = (
  expectedElements: unknown[],
  actualElements: unknown[],
  place: string,
): Difference[] => {
  const missingElements = without(expectedElements, actualElements, isSame);
  const surplusElements = without(actualElements, expectedElements, isSame);
  const changes: Difference[] = [];
  const lostElements = missingElements.filter((value) => {
    const index = surplusElements.findIndex((other) => isSameThing(value, other));
    if (index < 0) return true;
    changes.push(...between(value, surplusElements.splice(index, 1)[0], `${place}[${nameOf(value)}]`));
    return false;
  });
  return [
    ...changes,
    ...lostElements.map((value) => ({ place, how: `lacks ${shown(value)}`, isLack: true })),
    ...surplusElements.map((value) => ({ place, how: `has ${shown(value)}, which is too much` })),
  ];
};

const between = (wanted: unknown, found: unknown, place = ''): Difference[] => {
  if (isSame(wanted, found) || (isNothing(wanted) && isNothing(found))) return [];
  if (Array.isArray(wanted) && Array.isArray(found)) return differencesBetweenLists(wanted, found, place);
  if (isFields(wanted) && isFields(found)) {
    const names = new Set([...Object.keys(wanted), ...Object.keys(found)]);
    return [...names].flatMap((name) => between(wanted[name], found[name], place ? `${place}.${name}` : name));
  }
  return [{ place, how: `is ${shown(found)} instead of ${shown(wanted)}`, isLack: found === undefined }];
};

/** Returns the differences between two states in JSON. The order of lists doesn't count. */
export const differencesOf = (wanted: string, found: string): Difference[] =>
  wanted === found ? [] : between(JSON.parse(wanted), JSON.parse(found));

/** Returns what is missing of the old state in places where the new one isn't there either. */
export const lostOf = (old: string, wanted: string, found: string): Difference[] => {
  const lacking = (right: string) => differencesOf(right, found).filter(({ isLack }) => isLack);
  const places = new Set(lacking(wanted).map(({ place }) => place));
  return lacking(old).filter(({ place }) => places.has(place));
};
