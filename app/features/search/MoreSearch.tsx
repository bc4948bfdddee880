import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { ResultList } from './ResultList';
import { searchAll } from './searchAll';

const LIMIT = 100;

/** Everything that was found in one class. */
export default function MoreSearch({ route }: ScreenProps<'MoreSearch'>) {
  const { bigClass, searchValue, searchWords, title } = route.params;
  useHeader({ title: title || I18n.t('Search.moreSearchResult') });
  const { data, isLoading } = useRead(['search', bigClass, searchValue], () =>
    searchAll([searchValue], [bigClass], LIMIT),
  );
  const classes = data?.results.filter((one) => one.items.length && one.bigClass !== 'robot') ?? [];
  return (
    <Screen>
      {isLoading ? <Skeleton rows={6} /> : null}
      {!isLoading && !classes.length ? (
        <Empty title={I18n.t('Search.noneTitle', { text: searchValue })} text={I18n.t('Search.noneText')} />
      ) : null}
      {classes.map((one) => (
        <ResultList key={one.bigClass} searchWords={searchWords} {...one} />
      ))}
    </Screen>
  );
}
