import { View } from 'react-native';
import { I18n } from '#/core/text/I18n';
import type { usePages } from '#/core/usePages';
import { ActivityIndicator } from '../kit/ActivityIndicator';
import { space } from '../theme';
import { Notice } from './Notice';

type Props = {
  pages: Pick<ReturnType<typeof usePages>, 'isFetchingNextPage' | 'isFetchNextPageError' | 'readNext'>;
};

/** Below a list that is read page by page: shows that the next page is loading, or couldn't be read. */
export const PagesEnd = ({ pages: { isFetchingNextPage, isFetchNextPageError, readNext } }: Props) => (
  <View style={{ marginTop: space.m }}>
    {isFetchingNextPage ? <ActivityIndicator /> : null}
    {isFetchNextPageError ? (
      <Notice onlyShows text={I18n.t('components.restNotRead')} action={I18n.t('common.retry')} onAction={readNext} />
    ) : null}
  </View>
);
