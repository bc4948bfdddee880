import { useInfiniteQuery } from '@tanstack/react-query';
import { useIsInFront } from './inFront';

type Page<Row> = { success: boolean; msg?: string; data?: Row[] | null; totalCount?: number | null };

type Options<Row> = {
  /** The number of the first page. */
  firstPage?: number;
  /** Rows in a page. If the total is unknown, a shorter page is the last. */
  size: number;
  read: (page: number, size: number) => Promise<Page<Row>>;
  /** Finds rows that were read twice: a new row moves others to the next page. */
  idOf: (row: Row) => string | number;
};

/**
 * Reads a list page by page, as far as the user scrolls, and returns the rows of all pages. `Reading` shows it, and
 * `PagesEnd` the state of the next page.
 */
export const usePages = <Row>(
  queryKey: readonly (string | number)[],
  { firstPage = 0, size, read, idOf }: Options<Row>,
) => {
  /** Returns the rows of all pages, each of them once. Rows without an id all count as different. */
  const rowsOf = (pages: Page<Row>[]) => {
    const rows = pages.flatMap(({ data }) => data ?? []);
    return [...new Map(rows.map((row) => [idOf(row) || row, row])).values()];
  };
  const query = useInfiniteQuery({
    queryKey,
    enabled: useIsInFront(),
    initialPageParam: firstPage,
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
  const { hasNextPage, isFetchNextPageError, fetchNextPage } = query;
  /** Reads the next page for the user, also after a failure. One page at a time. */
  const readNext = () => {
    if (hasNextPage) void fetchNextPage({ cancelRefetch: false });
  };
  return {
    ...query,
    readNext,
    /**
     * Reads the next page when the end of the list comes into view. Not after a failure: that would repeat endlessly.
     */
    readOn: () => {
      if (!isFetchNextPageError) readNext();
    },
  };
};
