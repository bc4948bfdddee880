import { useRoute } from '@react-navigation/native';
import { useHeader } from '#/components/header/useHeader';
import { I18n } from '#/core/text/I18n';
import { ArticlePage } from './ArticlePage';
import { notLoaded } from './notLoaded';

/** The cloud's own page about power over the cable. */
export default function PoeJump() {
  useHeader({ title: I18n.t('poeCalculator.title') });
  const { url = '' } = (useRoute().params ?? {}) as { url?: string };
  return <ArticlePage url={url} failure={notLoaded()} />;
}
