import {
  type ComponentProps,
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useId,
  useLayoutEffect,
  useState,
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

/** Shows a notice at the foot of the screen, or removes the notice of that id. */
type SetNotice = (id: string, notice?: NoticeProps) => void;
const SetNoticeContext = createContext<SetNotice | undefined>(undefined);

/** A notice that appears by itself. It stands at the foot of its `Screen`, in sight wherever the user has scrolled. */
export function LateNotice(props: NoticeProps) {
  const setNotice = useContext(SetNoticeContext);
  const id = useId();
  useLayoutEffect(() => setNotice?.(id, props));
  useLayoutEffect(() => () => setNotice?.(id), [setNotice, id]);
  return setNotice ? null : <WithRows {...props} />;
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

type Props = {
  wide?: boolean;
  /** What the phone's own buttons cover of the page's foot, in points. */
  coveredHeight: number;
  children: ReactNode;
};

/** Shows the late notices of its children below them. They scroll if there are many. */
export function WithLateNotices({ wide, coveredHeight, children }: Props) {
  const [notices, setNotices] = useState<Record<string, NoticeProps | undefined>>({});
  const setNotice = useCallback<SetNotice>((id, notice) => setNotices((others) => ({ ...others, [id]: notice })), []);
  const shownNotices = joinSame(Object.values(notices).filter((notice) => !!notice));
  return (
    <SetNoticeContext.Provider value={setNotice}>
      {children}
      {shownNotices.length ? (
        <ScrollView
          style={styles.foot}
          contentContainerStyle={[styles.notices, pageColumn(wide), { paddingBottom: space.s + coveredHeight }]}
        >
          {shownNotices.map((notice) => (
            <WithRows key={notice.text} {...notice} />
          ))}
        </ScrollView>
      ) : null}
    </SetNoticeContext.Provider>
  );
}

const styles = StyleSheet.create({
  foot: { flexGrow: 0, flexShrink: 0, maxHeight: '40%' },
  notices: { gap: space.s, paddingHorizontal: space.l, paddingVertical: space.s },
});
