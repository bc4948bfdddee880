import { useHeader } from '#/components/header/useHeader';
import { I18n } from '#/core/text/I18n';
import { getWebPages } from '#/services/cloud/webPages';
import { ArticlePage } from './ArticlePage';
import { notLoaded } from './notLoaded';

/** What the maker says of itself. */
export default function Banner() {
  useHeader({ title: I18n.t('common.about') });
  return <ArticlePage url={getWebPages().aboutArticle} failure={notLoaded()} />;
}
