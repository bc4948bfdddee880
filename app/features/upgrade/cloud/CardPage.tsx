import type { ComponentProps, ReactNode } from 'react';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';

type Props<D> = {
  read: ComponentProps<typeof Reading<D>>['read'];
  /** What could not be read. */
  failure: string;
  foot?: ComponentProps<typeof Screen>['foot'];
  /** Draws a `CardList`. */
  children: (data: D) => ReactNode;
};

/** A page with such cards, and what it shows until they are read. */
export const CardPage = <D,>({ read, failure, foot, children }: Props<D>) =>
  read.data === undefined ? (
    <Screen>
      <Reading read={read} failure={failure}>
        {() => null}
      </Reading>
    </Screen>
  ) : (
    <Screen scroll={false} foot={foot}>
      {children(read.data)}
    </Screen>
  );
