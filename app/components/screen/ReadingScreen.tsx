import type { ComponentProps, ReactNode } from 'react';
import { Reading } from './Reading';
import { Screen } from './Screen';
import { Skeleton } from './Skeleton';

type Props<T> = Pick<ComponentProps<typeof Reading<T>>, 'query' | 'failure' | 'loading'> & {
  /** Draws a screen of its own: a form, or one with a list. */
  children: (data: T) => ReactNode;
};

/** For a page that opens only once its data is read. The page itself has to handle later changes of the data. */
export const ReadingScreen = <T,>({ query, failure, loading = <Skeleton kind="form" />, children }: Props<T>) =>
  query.data === undefined ? (
    <Screen>
      <Reading query={query} failure={failure} loading={loading}>
        {() => null}
      </Reading>
    </Screen>
  ) : (
    children(query.data)
  );
