import type { ComponentProps, ReactNode } from 'react';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';

type Props<D> = Pick<ComponentProps<typeof ReadingScreen<D>>, 'query' | 'failure' | 'loading'> & {
  foot?: ComponentProps<typeof Screen>['foot'];
  /** Draws a `CardList`. */
  children: (data: D) => ReactNode;
};

/** A page with a `CardList`, once that is read. */
export const CardPage = <D,>({ query, failure, loading = <Skeleton />, foot, children }: Props<D>) => (
  <ReadingScreen query={query} failure={failure} loading={loading}>
    {(data) => (
      <Screen scroll={false} foot={foot}>
        {children(data)}
      </Screen>
    )}
  </ReadingScreen>
);
