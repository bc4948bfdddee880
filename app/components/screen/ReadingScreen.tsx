import type { ComponentProps, ReactNode } from 'react';
import { Reading } from './Reading';
import { Screen } from './Screen';
import { Skeleton } from './Skeleton';

type Props<T> = Pick<ComponentProps<typeof Reading<T>>, 'read' | 'failure' | 'loading'> & {
  /** Draws a screen of its own: a form, or one with a list. */
  children: (data: T) => ReactNode;
};

/** For a page that opens only once its data is read. The page itself has to handle later changes of the data. */
export const ReadingScreen = <T,>({ read, failure, loading = <Skeleton kind="form" />, children }: Props<T>) =>
  read.data === undefined ? (
    <Screen>
      <Reading read={read} failure={failure} loading={loading}>
        {() => null}
      </Reading>
    </Screen>
  ) : (
    children(read.data)
  );
