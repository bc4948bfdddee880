import { useRef } from 'react';

/**
 * Returns the items in the order in which the page first showed them, and new ones last: what is read later, such as a
 * client's rules, would otherwise move the row that the user is about to press. If `visit` changes, they have their own
 * order again.
 */
export const useKeptOrder = <T>(items: T[], idOf: (item: T) => string, visit = 0): T[] => {
  const shown = useRef({ visit, positions: new Map<string, number>() });
  if (shown.current.visit !== visit) shown.current = { visit, positions: new Map() };
  const { positions } = shown.current;
  for (const item of items) if (!positions.has(idOf(item))) positions.set(idOf(item), positions.size);
  const positionOf = (item: T) => positions.get(idOf(item)) ?? 0;
  return [...items].sort((a, b) => positionOf(a) - positionOf(b));
};
