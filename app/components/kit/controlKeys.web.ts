const pressedBySpace = new Set(['switch', 'checkbox', 'radio', 'tab', 'combobox', 'menuitem']);
const steps: Record<string, 1 | -1 | undefined> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };
const groups = '[role="radiogroup"], [role="tablist"], [role="menu"]';

/** Returns the control of the group that an arrow key leads to. After the last comes the first. */
const neighbour = (element: Element, step: 1 | -1) => {
  const role = element.getAttribute('role');
  const members = element
    .closest(groups)
    ?.querySelectorAll<HTMLElement>(`[role="${role}"]:not([aria-disabled="true"])`);
  const all = [...(members ?? [])];
  return all[(all.indexOf(element as HTMLElement) + step + all.length) % all.length];
};

const onKey = (event: KeyboardEvent) => {
  const element = event.target;
  if (!(element instanceof HTMLElement) || event.altKey || event.ctrlKey || event.metaKey) return;
  const role = element.getAttribute('role') ?? '';
  const step = steps[event.key];
  if (event.key === ' ' ? pressedBySpace.has(role) : event.key === 'Enter' && role === 'link') {
    event.preventDefault();
    if (!event.repeat) element.click();
  } else if (step && ['radio', 'tab', 'menuitem'].includes(role)) {
    const next = neighbour(element, step);
    if (!next) return;
    event.preventDefault();
    next.focus();
    // Other choices may ask a question or open a screen at once, so they wait for the space bar.
    if (role === 'tab') next.click();
  }
};

/** Adds the keys that users of browsers expect on controls. The framework supports them only on buttons. */
export const listenToControlKeys = () => {
  document.addEventListener('keydown', onKey, true);
  return () => document.removeEventListener('keydown', onKey, true);
};
