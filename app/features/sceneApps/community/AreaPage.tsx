import type { ReactElement, ReactNode } from 'react';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';
import type { useAreas } from './useAreas';

type Props<T> = {
  query: ReturnType<typeof useAreas<T>>['query'];
  top: ReactElement;
  foot?: ReactElement;
  children: (areas: T[]) => ReactNode;
};

/** The page for one kind of device, also while it is empty or unread. */
export const AreaPage = <T,>({ query, top, foot, children }: Props<T>) => (
  <Screen top={top} foot={foot} refreshing={query.isRefetching} onRefresh={() => void query.refetch()}>
    <Reading
      query={query}
      failure={I18n.t('SmartCommunity.notRead')}
      isEmpty={({ areas }) => !areas.length}
      empty={<Empty title={I18n.t('SmartCommunity.noDataTip1')} text={I18n.t('SmartCommunity.noDataTip2')} />}
    >
      {({ areas }) => children(areas)}
    </Reading>
  </Screen>
);
