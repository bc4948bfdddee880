import type { usePages } from '#/core/usePages';
import type { Id } from '../market';
import { type CompanyRow, getCompanyByCountry, getTeamListByTeamIdPage, type StaffMember } from '../teamCalls';

/** A list in the cloud that can be searched, as `usePages` takes it. */
export type SearchableList<T> = (searchText: string) => Parameters<typeof usePages<T>>;

const PAGE_SIZE = 20;

/** The distributors of the user's country, by their names. */
export const distributorsOf =
  (account: string): SearchableList<CompanyRow> =>
  (searchText) => [
    ['distributors', account, searchText],
    {
      size: PAGE_SIZE,
      idOf: ({ id }) => id,
      read: async (pageIndex, pageSize) => {
        const { count, ...page } = await getCompanyByCountry({ searchText, pageIndex, pageSize });
        return { ...page, totalCount: count };
      },
    },
  ];

/** The people of a distributor, by what they sign in with. */
export const staffOf =
  (companyId: Id): SearchableList<StaffMember> =>
  (searchText) => [
    ['staff of distributor', companyId, searchText],
    {
      size: PAGE_SIZE,
      idOf: ({ userId }) => userId,
      read: async (pageIndex, pageSize) => {
        const { count, ...page } = await getTeamListByTeamIdPage(companyId, { searchText, pageIndex, pageSize });
        return { ...page, totalCount: count };
      },
    },
  ];
