import { useRoute } from '@react-navigation/native';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { ResultList } from './ResultList';
import { searchAll } from './searchAll';

const LIMIT = 100;

type Params = { bigClass?: string; searchValue?: string; searchWords?: string[]; title?: string };

/** Everything that was found in one class. */
export default function MoreSearch() {
  const { bigClass = '', searchValue = '', searchWords = [], title } = (useRoute().params ?? {}) as Params;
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
