import { useRoute } from '@react-navigation/native';
import { useHeader } from '#/components/header/useHeader';
import { OvraWebView, type OvraWebViewRef } from '#/components/web/OvraWebView';
import { I18n } from '#/core/text/I18n';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { withSession } from '#/services/cloud/pageSession';
import { useWebBack } from './useWebBack';

const pages: Record<string, [title: string, path: string]> = {
  LearningTask: ['knowledge.tasksTitle', 'tasks'],
  VideoList: ['knowledge.videosTitle', 'videos'],
  FacebookList: ['knowledge.communityTitle', 'community'],
};

/** The cloud's pages for those who learn, each under a route of its own. */
export default function LearningPage() {
  const [title, path] = pages[useRoute().name] ?? ['knowledge.moreTitle', ''];
  const { view, onBack } = useWebBack<OvraWebViewRef>();
  useHeader({ title: I18n.t(title), onBack });
  return <OvraWebView ref={view} source={{ uri: withSession(`${getS2b2cUrl()}/#/learning/${path}`) }} />;
}
