import {
  type ComponentProps,
  createContext,
  type ReactNode,
  useContext,
  useId,
  useLayoutEffect,
  useState,
  useSyncExternalStore,
} from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { pageColumn } from '../pageWidth';
import { space } from '../theme';
import { Notice } from './Notice';

type NoticeProps = ComponentProps<typeof Notice> & {
  /** Rows below the notice that help. */
  children?: ReactNode;
};

const WithRows = ({ children, ...notice }: NoticeProps) => (
  <>
    <Notice {...notice} />
    {children}
  </>
);

/**
 * Returns a store for the notices of one screen that turn up after it is drawn. Each is kept by the id of the component
 * that shows it; listeners hear of every change.
 */
const createLateNotices = () => {
  let notices: ReadonlyMap<string, NoticeProps> = new Map();
  const listeners = new Set<() => void>();
  const change = (changedNotices: Map<string, NoticeProps>) => {
    notices = changedNotices;
    for (const listener of listeners) listener();
  };
  return {
    read: () => notices,
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    show: (id: string, notice: NoticeProps) => change(new Map(notices).set(id, notice)),
    remove: (id: string) => change(new Map([...notices].filter(([otherId]) => otherId !== id))),
  };
};

type LateNotices = ReturnType<typeof createLateNotices>;
const LateNoticesContext = createContext<LateNotices | undefined>(undefined);

/**
 * A notice that appears by itself. It stands at the foot of its `Screen`: within the page it would push away what the
 * user is about to press.
 */
export function LateNotice(props: NoticeProps) {
  const notices = useContext(LateNoticesContext);
  const id = useId();
  useLayoutEffect(() => notices?.show(id, props));
  useLayoutEffect(() => () => notices?.remove(id), [notices, id]);
  return notices ? null : <WithRows {...props} />;
}

/** Several parts of a page may say the same, such as that they are out of date. Then one button serves them all. */
const joinSame = (notices: NoticeProps[]): NoticeProps[] => {
  const joinedNotices = new Map<string, NoticeProps>();
  for (const notice of notices) {
    const key = `${notice.text} ${notice.action}`;
    const sameNotice = joinedNotices.get(key);
    const onAction = () => {
      sameNotice?.onAction?.();
      notice.onAction?.();
    };
    joinedNotices.set(key, sameNotice ? { ...notice, onAction } : notice);
  }
  return [...joinedNotices.values()];
};

type FrameProps = {
  wide?: boolean;
  /** What the phone's own buttons cover of the page's foot, in points. */
  coveredHeight: number;
};

/** Shows the notices that turned up after a screen was drawn, below its content. They scroll if there are many. */
function NoticesAtFoot({ notices, wide, coveredHeight }: FrameProps & { notices: LateNotices }) {
  const shownNotices = useSyncExternalStore(notices.subscribe, notices.read, notices.read);
  if (!shownNotices.size) return null;
  return (
    <ScrollView
      style={styles.foot}
      contentContainerStyle={[styles.notices, pageColumn(wide), { paddingBottom: space.s + coveredHeight }]}
    >
      {/* A later notice stands above the others, whose buttons then stay in their place. */}
      {joinSame([...shownNotices.values()])
        .reverse()
        .map((notice) => (
          <WithRows key={notice.text} {...notice} />
        ))}
    </ScrollView>
  );
}

/** Shows the late notices of its children below them. */
export function WithLateNotices({ children, ...frame }: FrameProps & { children: ReactNode }) {
  const [notices] = useState(createLateNotices);
  return (
    <LateNoticesContext.Provider value={notices}>
      {children}
      <NoticesAtFoot notices={notices} {...frame} />
    </LateNoticesContext.Provider>
  );
}

const styles = StyleSheet.create({
  foot: { flexGrow: 0, flexShrink: 0, maxHeight: '40%' },
  notices: { gap: space.s, paddingHorizontal: space.l, paddingVertical: space.s },
});
