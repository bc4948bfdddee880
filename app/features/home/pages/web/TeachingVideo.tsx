import { useHeader } from '#/components/header/useHeader';
import { I18n } from '#/core/text/I18n';
import { getOutsidePages } from '#/features/search';
import { ArticlePage } from './ArticlePage';

export default function TeachingVideo() {
  useHeader({ title: I18n.t('knowledge.teachingVideoTitle') });
  return (
    <ArticlePage films url={getOutsidePages().teachingArticle} failure={I18n.t('common.waitForAMomentUppercase')} />
  );
}
