import { folded } from '#/core/text/folded';
import type { AppNode } from '#/model/clients/appPolicies';

/** One line of the library: a kind of applications, or one of them. */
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

/** The part of the tree whose names hold what was typed; of a kind that fits itself everything stays. */
export const searchApps = (tree: AppNode[], typed: string): AppNode[] => {
  const wanted = folded(typed.trim());
  if (!wanted) return tree;
  return tree.flatMap((node) => {
    if (folded(node.name).includes(wanted)) return [node];
    const children = node.children && searchApps(node.children, typed);
    return children?.length ? [{ ...node, children }] : [];
  });
};

/** The lines in sight: what lies in a kind only when that is open. */
export const rowsOf = (tree: AppNode[], isOpen: (key: string) => boolean, above = '', depth = 0): AppRow[] =>
  tree.flatMap((node) => {
    const key = `${above}/${node.name}`;
    const row = { key, name: node.name, depth, apps: appsOf(node), isKind: !!node.children };
    return node.children && isOpen(key) ? [row, ...rowsOf(node.children, isOpen, key, depth + 1)] : [row];
  });

/** With these applications, or without them when all are chosen already. */
export const toggleApps = (chosen: string[], apps: string[]): string[] => {
  const missing = apps.filter((name) => !chosen.includes(name));
  return missing.length ? [...chosen, ...new Set(missing)] : chosen.filter((name) => !apps.includes(name));
};
