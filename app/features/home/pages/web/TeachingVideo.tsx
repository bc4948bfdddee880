import { useHeader } from '#/components/header/useHeader';
import { I18n } from '#/core/text/I18n';
import { getWebPages } from '#/services/cloud/webPages';
import { ArticlePage } from './ArticlePage';

export default function TeachingVideo() {
  useHeader({ title: I18n.t('knowledge.teachingVideoTitle') });
  return <ArticlePage films url={getWebPages().teachingArticle} failure={I18n.t('common.waitForAMomentUppercase')} />;
}
