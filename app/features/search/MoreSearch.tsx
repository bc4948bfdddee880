/*
 * Shows one class of search results in full, up to a fixed limit. The class and text from the
 * route go through `search` into `useRead`, and `Reading` then picks the skeleton, the failure,
 * the empty page or the list. A failed search is thrown, so it can't pass for an empty one.
 */
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { ResultList } from './ResultList';
import { searchAll } from './searchAll';

const MAX_RESULTS = 100;

const search = async (text: string, bigClass: string) => {
  const { results, error } = await searchAll([text], [bigClass], MAX_RESULTS);
  // `searchAll` hands back its error beside the results. Throwing it makes the read fail, and any
  // results that came with it are dropped.
  if (error) throw error;
  // A class without items is removed, so that an empty array means "nothing found" to `isEmpty`
  // below.
  return results.filter((searchClass) => searchClass.items.length && searchClass.bigClass !== 'robot');
};

/** Lists all search results of one class, such as projects or products. */
export default function MoreSearch({ route }: ScreenProps<'MoreSearch'>) {
  const { bigClass, searchValue, searchWords, title } = route.params;
  useHeader({ title: title || I18n.t('Search.moreSearchResult') });
  // `searchWords` is not in the key because it only affects the marking, not what is found.
  const query = useRead(['search', bigClass, searchValue], () => search(searchValue, bigClass));
  return (
    <Screen>
      <Reading
        query={query}
        loading={<Skeleton rows={6} />}
        failure={I18n.t('Search.cloudFailed')}
        isEmpty={(classes) => !classes.length}
        empty={<Empty title={I18n.t('Search.noneTitle', { text: searchValue })} text={I18n.t('Search.noneText')} />}
      >
        {/* The list holds only the class that was asked for. */}
        {(classes) =>
          classes.map((searchClass) => (
            <ResultList key={searchClass.bigClass} searchWords={searchWords} {...searchClass} />
          ))
        }
      </Reading>
    </Screen>
  );
}
