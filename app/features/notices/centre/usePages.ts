import { useIsFocused } from '@react-navigation/native';
import { useInfiniteQuery } from '@tanstack/react-query';

type Page<Row> = { success: boolean; msg: string; data?: Row[]; totalCount?: number };

type Options<Row> = {
  first?: number;
  size: number;
  read: (page: number, size: number) => Promise<Page<Row>>;
  /** What comes in while somebody reads moves a row on to the next page. */
  idOf: (row: Row) => string | number;
};

/** Reads a list page by page, as far as the user looks. `Reading` shows it. */
export const usePages = <Row>(
  queryKey: readonly (string | number)[],
  { first = 0, size, read, idOf }: Options<Row>,
) => {
  const rowsOf = (pages: Page<Row>[]) => [
    ...new Map(pages.flatMap(({ data = [] }) => data).map((row) => [idOf(row), row])).values(),
  ];
  const query = useInfiniteQuery({
    queryKey,
    initialPageParam: first,
    subscribed: useIsFocused(),
    queryFn: async ({ pageParam }) => {
      const page = await read(pageParam, size);
      if (!page.success) throw new Error(page.msg);
      return page;
    },
    getNextPageParam: ({ data = [], totalCount }, pages, page) => {
      const isLast = totalCount === undefined ? data.length < size : !data.length || rowsOf(pages).length >= totalCount;
      return isLast ? undefined : page + 1;
    },
    select: ({ pages }) => rowsOf(pages),
  });
  const { hasNextPage, fetchNextPage } = query;
  return {
    ...query,
    /** One page at a time. */
    readOn: () => {
      if (hasNextPage) void fetchNextPage({ cancelRefetch: false });
    },
  };
};
