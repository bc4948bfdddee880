const pressedBySpace = new Set(['switch', 'checkbox', 'radio', 'tab', 'combobox', 'menuitem']);
const steps: Record<string, 1 | -1 | undefined> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };
const groups = '[role="radiogroup"], [role="tablist"], [role="menu"]';

/** Returns the control of the group that an arrow key leads to. After the last comes the first. */
const neighbourOf = (element: HTMLElement, step: 1 | -1) => {
  const role = element.getAttribute('role');
  const selector = `[role="${role}"]:not([aria-disabled="true"])`;
  const members = [...(element.closest(groups)?.querySelectorAll<HTMLElement>(selector) ?? [])];
  return members[(members.indexOf(element) + step + members.length) % members.length];
};

/** Presses a control by the space bar or Enter, and moves within a group by the arrow keys. */
const onKey = (event: KeyboardEvent) => {
  const element = event.target;
  if (!(element instanceof HTMLElement) || event.altKey || event.ctrlKey || event.metaKey) return;
  const role = element.getAttribute('role') ?? '';
  const step = steps[event.key];
  // The framework itself handles Enter, except on links, and the space bar on buttons.
  const isPress = event.key === ' ' ? pressedBySpace.has(role) : event.key === 'Enter' && role === 'link';
  if (isPress) {
    event.preventDefault();
    if (!event.repeat) element.click();
  } else if (step && ['radio', 'tab', 'menuitem'].includes(role)) {
    const neighbour = neighbourOf(element, step);
    if (!neighbour) return;
    event.preventDefault();
    neighbour.focus();
    // Other choices may ask a question or open a screen at once, so they wait for the space bar.
    if (role === 'tab') neighbour.click();
  }
};

/** Adds the keys that users of browsers expect on controls, and that the framework doesn't handle. */
export const listenToControlKeys = () => {
  document.addEventListener('keydown', onKey, true);
  return () => document.removeEventListener('keydown', onKey, true);
};
