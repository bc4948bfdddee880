/*
 * Shows the teaching article through `ArticlePage`, with films that start by themselves and its
 * own failure text.
 */
import { I18n } from '#/core/text/I18n';
import { getWebPages } from '#/services/cloud/webPages';
import { ArticlePage } from './ArticlePage';

export default function TeachingVideo() {
  return (
    <ArticlePage
      films
      title={I18n.t('knowledge.teachingVideoTitle')}
      url={getWebPages().teachingArticle}
      failure={I18n.t('common.waitForAMomentUppercase')}
    />
  );
}
