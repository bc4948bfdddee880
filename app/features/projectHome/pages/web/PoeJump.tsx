import { useRoute } from '@react-navigation/native';
import { I18n } from '#/core/text/I18n';
import { ArticlePage } from './ArticlePage';

/** The cloud's own page about power over the cable. */
export default function PoeJump() {
  const { url = '' } = (useRoute().params ?? {}) as { url?: string };
  return <ArticlePage title={I18n.t('poeCalculator.title')} url={url} />;
}
