import type { PhoneClock } from './clock';

/** A native view of React Native's renderer, which replaces it by a copy to change it. */
export type View = {
  tag: number;
  name: string;
  props: Record<string, unknown>;
  handle: unknown;
  children: View[];
};

/** Returns the visible children: the last screen of a stack, the active one of tabs. */
const seen = ({ name, children }: View) =>
  name === 'RNSScreenStack' ? children.slice(-1) : children.filter(({ props }) => props.activityState !== 0);

type Measured = (...box: number[]) => void;
type Tell = (handle: unknown, event: string, payload: object) => void;

const nothing = () => {};

/** The sizes that are reported to the application. They suffice for lists to show their first rows. */
export const WINDOW = { width: 390, height: 844 };
const layout = { x: 0, y: 0, width: WINDOW.width, height: 700 };
const box = () => [0, 0, WINDOW.width, 44];
const INSETS = { top: 47, bottom: 34, left: 0, right: 0 };
export const safeArea = { insets: INSETS, frame: { x: 0, y: 0, ...WINDOW } };

export const textOf = ({ name, props, children }: View): string =>
  name === 'RCTRawText' ? `${props.text}` : children.map(textOf).join('');

/** The native side of React Native's renderer. It keeps the views, and reports what the user does with them. */
export class Renderer {
  private readonly roots = new Map<number, View[]>();
  private readonly measured = new Set<number>();
  private tell: Tell = nothing;

  constructor(
    private readonly clock: PhoneClock,
    private readonly fail: (fault: string) => void,
  ) {}

  /** Returns the visible views, from back to front. */
  views(): View[] {
    const withChildren = (view: View): View[] => [view, ...seen(view).flatMap(withChildren)];
    return [...this.roots.values()].flat().flatMap(withChildren);
  }

  happen(view: View, event: string, payload: object = {}): void {
    this.tell(view.handle, event, { target: view.tag, ...payload });
  }

  private show(view: View, parent?: View): void {
    if (view.name === 'RCTRawText' && !/Text/.test(parent?.name ?? '')) {
      this.fail(`The text "${view.props.text}" stands in no text element`);
    }
    if (!this.measured.has(view.tag)) {
      this.measured.add(view.tag);
      if (view.props.onLayout) this.clock.after(() => this.happen(view, 'topLayout', { layout }));
      if (view.name === 'RNCSafeAreaProvider') this.clock.after(() => this.happen(view, 'topInsetsChange', safeArea));
    }
    for (const child of view.children) this.show(child, view);
  }

  /** `nativeFabricUIManager`. */
  readonly manager = {
    createNode: (tag: number, name: string, _root: number, props: object | null, handle: unknown): View => ({
      tag,
      name,
      props: { ...props },
      handle,
      children: [],
    }),
    // The children are added by `appendChild`.
    cloneNodeWithNewChildren: (view: View): View => ({ ...view, children: [] }),
    cloneNodeWithNewProps: (view: View, props: object): View => ({ ...view, props: { ...view.props, ...props } }),
    cloneNodeWithNewChildrenAndProps: (view: View, props: object): View => ({
      ...view,
      props: { ...view.props, ...props },
      children: [],
    }),
    appendChild: (parent: View, child: View) => {
      parent.children.push(child);
      return parent;
    },
    createChildSet: (): View[] => [],
    appendChildToSet: (set: View[], child: View) => void set.push(child),
    completeRoot: (root: number, set: View[]) => {
      this.roots.set(root, set);
      for (const view of set) this.show(view);
    },
    registerEventHandler: (tell: Tell) => {
      this.tell = tell;
    },
    measure: (_view: View, done: Measured) => done(...box(), 0, 0),
    measureInWindow: (_view: View, done: Measured) => done(...box()),
    measureLayout: (_view: View, _to: View, _fail: unknown, done: Measured) => done(...box()),
    getBoundingClientRect: box,
    setIsJSResponder: nothing,
    dispatchCommand: nothing,
    sendAccessibilityEvent: nothing,
    setNativeProps: nothing,
    findNodeAtPoint: nothing,
    configureNextLayoutAnimation: nothing,
    unstable_DefaultEventPriority: 32,
    unstable_DiscreteEventPriority: 2,
    unstable_ContinuousEventPriority: 8,
    unstable_IdleEventPriority: 268435456,
    unstable_getCurrentEventPriority: () => 32,
  };

  /** The same views for newer parts of React Native, which use the interface of a document. */
  readonly document = {
    linkRootNode: (tag: number, handle: unknown): View => ({ tag, name: 'Root', props: {}, handle, children: [] }),
    measure: this.manager.measure,
    measureInWindow: this.manager.measureInWindow,
    measureLayout: this.manager.measureLayout,
    getBoundingClientRect: box,
    getScrollPosition: () => [0, 0],
    isConnected: () => true,
    getTextContent: textOf,
  };
}
