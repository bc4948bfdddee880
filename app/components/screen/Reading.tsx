import type { ReactNode } from 'react';
import { Failure } from './Failure';
import { Skeleton } from './Skeleton';
import { StaleNotice } from './StaleNotice';

type Read<T> = {
  data: T | undefined;
  error: unknown;
  isFetching?: boolean;
  refetch: () => unknown;
};

type Props<T> = {
  /** What `useRead` gives. */
  read: Read<T>;
  loading?: ReactNode;
  /** What could not be read: "The clients could not be read". */
  failure?: string;
  /** What stands there when there is nothing to show. */
  empty?: ReactNode;
  isEmpty?: (data: T) => boolean;
  children: (data: T) => ReactNode;
};

/** The four faces of what is read: loading, failed, empty and full. Data that could not be renewed stays, and says so. */
export function Reading<T>({ read, loading = <Skeleton />, failure, empty, isEmpty, children }: Props<T>) {
  const { data, error, isFetching, refetch } = read;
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
