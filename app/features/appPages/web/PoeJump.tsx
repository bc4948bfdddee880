import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ArticlePage } from './ArticlePage';

/** The cloud's own page about power over the cable. */
export default function PoeJump({ route }: ScreenProps<'PoeJump'>) {
  return <ArticlePage title={I18n.t('poeCalculator.title')} url={route.params.url} />;
}
