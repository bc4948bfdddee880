/*
 * Gives `ArticlePage` the configured address of the article, and leaves the failure text to its
 * default.
 */
import { I18n } from '#/core/text/I18n';
import { getWebPages } from '#/services/cloud/webPages';
import { ArticlePage } from './ArticlePage';

/** The maker's page about itself. */
export default function Banner() {
  return <ArticlePage title={I18n.t('common.about')} url={getWebPages().aboutArticle} />;
}
