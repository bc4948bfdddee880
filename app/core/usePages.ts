import { useIsFocused } from '@react-navigation/native';
import { InfiniteQueryObserver, infiniteQueryOptions, useInfiniteQuery } from '@tanstack/react-query';
import { queryClient, useHold } from './useRead';

type Page<Row> = { success: boolean; msg?: string; data?: Row[] | null; totalCount?: number | null };

type Options<Row> = {
  first?: number;
  /** Of one page. A shorter one is the last where nobody tells how many rows there are. */
  size: number;
  read: (page: number, size: number) => Promise<Page<Row>>;
  /** What comes in while somebody reads moves a row on to the next page. */
  idOf: (row: Row) => string | number;
};

/** Reads a list page by page, as far as the user looks. `Reading` shows it, and `PagesEnd` what is missing at its end. */
export const usePages = <Row>(
  queryKey: readonly (string | number)[],
  { first = 0, size, read, idOf }: Options<Row>,
) => {
  // Rows without an id are all different ones.
  const rowsOf = (pages: Page<Row>[]) => [
    ...new Map(pages.flatMap(({ data }) => data ?? []).map((row) => [idOf(row) || row, row])).values(),
  ];
  const subscribed = useIsFocused();
  const options = infiniteQueryOptions({
    queryKey,
    initialPageParam: first,
    queryFn: async ({ pageParam }) => {
      const page = await read(pageParam, size);
      if (!page.success) throw new Error(page.msg);
      return page;
    },
    getNextPageParam: ({ data, totalCount }, pages, page) => {
      const count = data?.length ?? 0;
      const isLast = typeof totalCount === 'number' ? !count || rowsOf(pages).length >= totalCount : count < size;
      return isLast ? undefined : page + 1;
    },
    select: ({ pages }) => rowsOf(pages),
  });
  useHold(!subscribed, queryKey, () =>
    new InfiniteQueryObserver(queryClient, { ...options, enabled: false }).subscribe(() => {}),
  );
  const query = useInfiniteQuery({ ...options, subscribed });
  const { hasNextPage, isFetchNextPageError, fetchNextPage } = query;
  /** For who asks for more himself, also after a failure. One page at a time. */
  const readNext = () => {
    if (hasNextPage) void fetchNextPage({ cancelRefetch: false });
  };
  return {
    ...query,
    readNext,
    /** The end is in sight. What has failed waits for the user: a list would ask for it without end. */
    readOn: () => {
      if (!isFetchNextPageError) readNext();
    },
  };
};
