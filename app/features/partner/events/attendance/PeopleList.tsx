import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RowsTitle } from '#/components/screen/RowsTitle';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

type Props<T> = {
  title: string;
  query: { data: T[] | undefined; error: unknown; isFetching?: boolean; refetch: () => unknown };
  failure: string;
  empty: string;
  idOf: (person: T) => string;
  linesOf: (person: T) => string[];
  /** A row above the list. */
  action?: { title: string; note?: string; disabled?: boolean; onPress: () => void };
  onEnd?: () => void;
  end?: ReactElement | null;
};

/**
 * Lists an event's visitors or registrations. `linesOf` returns a person's name, followed by what stands below it.
 * `action`: a row above the list, with something that the user can do. If the list can't be renewed, the old one stays,
 * with a notice.
 */
export function PeopleList<T>({ title, query, failure, empty, idOf, linesOf, action, onEnd, end }: Props<T>) {
  const isOld = !!query.error && !!query.data?.length;
  return (
    <LongRows
      data={query.data ?? []}
      head={<RowsTitle text={title} />}
      keyExtractor={(person, index) => `${idOf(person)} ${index}`}
      renderRow={(person) => {
        const [name = '', ...lines] = linesOf(person);
        return <Row title={name} note={lines.join('\n')} />;
      }}
      refreshing={false}
      onRefresh={() => void query.refetch()}
      onEndReached={onEnd}
      onEndReachedThreshold={0.1}
      ListHeaderComponent={
        action || isOld ? (
          <View style={styles.above}>
            {isOld ? <StaleNotice error={query.error} onRetry={query.refetch} /> : null}
            {action ? (
              <Rows>
                <Row {...action} />
              </Rows>
            ) : null}
          </View>
        ) : null
      }
      ListEmptyComponent={
        <Reading
          query={query}
          failure={failure}
          isEmpty={() => true}
          empty={<Empty icon="account-group" title={I18n.t('Common.noData')} text={empty} />}
        >
          {() => null}
        </Reading>
      }
      ListFooterComponent={end}
    />
  );
}

const styles = StyleSheet.create({ above: { gap: space.m, marginBottom: space.m } });
