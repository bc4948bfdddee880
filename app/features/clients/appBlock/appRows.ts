import { searchTextOf } from '#/core/text/searchTextOf';
import type { AppNode } from '#/model/clients/appPolicies';

/** A row of the library: a kind of applications, or a single one. */
export type AppRow = {
  /** Unique in the tree: a name may stand under several kinds. */
  key: string;
  name: string;
  depth: number;
  /** The applications in it, or itself. */
  apps: string[];
  isKind: boolean;
};

const appsOf = ({ name, children }: AppNode): string[] => (children ? children.flatMap(appsOf) : [name]);

/** Returns the part of the tree whose names contain the text. A kind that matches stays complete. */
export const searchApps = (tree: AppNode[], typedText: string): AppNode[] => {
  const searchText = searchTextOf(typedText.trim());
  if (!searchText) return tree;
  return tree.flatMap((node) => {
    if (searchTextOf(node.name).includes(searchText)) return [node];
    const children = node.children && searchApps(node.children, typedText);
    return children?.length ? [{ ...node, children }] : [];
  });
};

/** Returns the visible rows: the content of a kind only if it is open. */
export const rowsOf = (tree: AppNode[], isOpen: (key: string) => boolean, parentKey = '', depth = 0): AppRow[] =>
  tree.flatMap((node) => {
    const key = `${parentKey}/${node.name}`;
    const row = { key, name: node.name, depth, apps: appsOf(node), isKind: !!node.children };
    return node.children && isOpen(key) ? [row, ...rowsOf(node.children, isOpen, key, depth + 1)] : [row];
  });

/** Adds the applications, or removes them if all are chosen already. */
export const toggleApps = (chosenNames: string[], names: string[]): string[] => {
  const missingNames = names.filter((name) => !chosenNames.includes(name));
  if (missingNames.length) return [...chosenNames, ...new Set(missingNames)];
  return chosenNames.filter((name) => !names.includes(name));
};
