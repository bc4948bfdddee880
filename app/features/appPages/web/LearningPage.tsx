/*
 * Serves several routes with one component: the route's name selects the title and the last part
 * of the address, to which the session is added. Back goes through the web page first.
 */
import { useHeader } from '#/components/header/useHeader';
import { OvraWebView, type OvraWebViewRef } from '#/components/web/OvraWebView';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { withSession } from '#/services/cloud/pageSession';
import { useWebBack } from './useWebBack';

/**
 * The keys must equal the names of the routes. `VideoList`, for example, opens
 * `/#/learning/videos`.
 */
const pages = {
  LearningTask: ['knowledge.tasksTitle', 'tasks'],
  VideoList: ['knowledge.videosTitle', 'videos'],
  FacebookList: ['knowledge.communityTitle', 'community'],
} as const;

/** The cloud's pages for learning, each under its own route. */
export default function LearningPage({ route }: ScreenProps<keyof typeof pages>) {
  const [title, path] = pages[route.name];
  const { view, onBack } = useWebBack<OvraWebViewRef>();
  useHeader({ title: I18n.t(title), onBack });
  return <OvraWebView ref={view} source={{ uri: withSession(`${getS2b2cUrl()}/#/learning/${path}`) }} />;
}
