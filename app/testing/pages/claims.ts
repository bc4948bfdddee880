// biome-ignore lint/suspicious/noExplicitAny: each component has other properties
type Node = { type: string; props: Record<string, any>; children: Tree[] | null };
type Tree = Node | string | Tree[] | null;

const childrenOf = (tree: Tree): Tree[] => {
  if (typeof tree === 'string' || !tree) return [];
  return Array.isArray(tree) ? tree : (tree.children ?? []);
};
const wordsOf = (tree: Tree): string => (typeof tree === 'string' ? tree : childrenOf(tree).map(wordsOf).join(''));
const isNode = (tree: Tree): tree is Node => !!tree && typeof tree === 'object' && !Array.isArray(tree);
const holdsScreen = (tree: Tree): boolean =>
  (isNode(tree) && tree.type === 'RNSScreen') || childrenOf(tree).some(holdsScreen);
/** The screens of other tabs stay in the tree. */
const isHidden = ({ props }: Node) =>
  props.activityState === 0 || [props.style].flat(3).some((value) => value?.display === 'none');

/** Splits a text into its statements, because a page may leave one of them out. */
const partsOf = (text: string): string[] => text.split(/ · |, |\. |\n/).map((part) => part.trim().replace(/\.$/, ''));

/** Returns what a control claims. That it is disabled is no claim, nor that an option isn't chosen. */
const claimsOfControl = ({ props }: Node): string[] => {
  const role: string = props.role ?? props.accessibilityRole ?? '';
  const [name = '', ...details] = partsOf(props['aria-label'] ?? props.accessibilityLabel ?? '');
  const state = props.accessibilityState ?? {};
  const isOn = state.checked ?? props['aria-checked'] ?? state.selected ?? props['aria-selected'] ?? props.value;
  if (props.onChangeText) return [`[${name}] holds "${props.value ?? ''}"`];
  if (!/switch|checkbox|radio|tab/.test(role)) return details;
  const isFixed = state.disabled ?? props['aria-disabled'] ?? props.disabled;
  const isOneOfSeveral = /radio|tab/.test(role);
  return [
    ...details,
    ...(isOn || !isOneOfSeveral ? [`[${name}] is ${isOn ? 'on' : 'off'}`] : []),
    ...(isFixed || isOneOfSeveral ? [] : [`[${name}] can be changed`]),
  ];
};

/**
 * Returns all that the user can read on the screen in front and in the dialogs over it, and the state of each control.
 * The text of a question stays whole, because a question without its warning claims that there is no risk.
 */
export const claimsOf = (tree: Tree, isQuestion = false): string[] => {
  if (isNode(tree)) {
    if (isHidden(tree)) return [];
    if (tree.type === 'Text') return isQuestion ? [wordsOf(tree)] : partsOf(wordsOf(tree));
  }
  const isAsking = isQuestion || (isNode(tree) && tree.props.role === 'alertdialog');
  const claims: string[] = [];
  for (const child of childrenOf(tree)) {
    // A screen covers what was drawn before it.
    if (holdsScreen(child) && !(isNode(child) && isHidden(child))) claims.length = 0;
    claims.push(...claimsOf(child, isAsking));
  }
  return [...(isNode(tree) ? claimsOfControl(tree) : []), ...claims].filter(Boolean);
};
