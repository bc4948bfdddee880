import type { ReactNode } from 'react';
import { Failure } from './Failure';
import { Skeleton } from './Skeleton';
import { StaleNotice } from './StaleNotice';

type Query<T> = {
  data: T | undefined;
  error: unknown;
  isFetching?: boolean;
  refetch: () => unknown;
};

type Props<T> = {
  /** The result of `useRead`. */
  query: Query<T>;
  loading?: ReactNode;
  /** What could not be read: "The clients could not be read". */
  failure?: string;
  /** Shown if `isEmpty` returns true. */
  empty?: ReactNode;
  isEmpty?: (data: T) => boolean;
  children: (data: T) => ReactNode;
};

/**
 * Shows a read as loading, failed, empty, or with its data. Data that couldn't be renewed stays, and a notice says so.
 */
export function Reading<T>({ query, loading = <Skeleton />, failure, empty, isEmpty, children }: Props<T>) {
  const { data, error, isFetching, refetch } = query;
  if (data === undefined) {
    return error && !isFetching ? <Failure title={failure} error={error} onRetry={() => refetch()} /> : loading;
  }
  return (
    <>
      {error ? <StaleNotice error={error} onRetry={refetch} /> : null}
      {isEmpty?.(data) ? empty : children(data)}
    </>
  );
}
