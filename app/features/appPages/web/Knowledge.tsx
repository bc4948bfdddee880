/*
 * Shows the cloud's knowledge article under a translated title; unlike `ArticlePage`, it gives the
 * web view no failure screen of its own.
 */
import { useHeader } from '#/components/header/useHeader';
import { backFromPage } from '#/components/web/backFromPage';
import { CommonWebView2 } from '#/components/web/CommonWebView2';
import { I18n } from '#/core/text/I18n';
import { getWebPages } from '#/services/cloud/webPages';

export default function Knowledge() {
  useHeader({ title: I18n.t('knowledge.knowledgeBaseTitle'), onBack: backFromPage });
  return <CommonWebView2 webUrl={getWebPages().knowledgeArticle} />;
}
