import { I18n } from '#/core/text/I18n';
import { Notice } from './Notice';
import { wayOn } from './wayOn';

/** Stands above what was read earlier and could not be renewed. */
export const NotRenewed = ({ error, onRetry }: { error: unknown; onRetry: () => unknown }) => (
  <Notice text={I18n.t('components.notRenewed')} {...wayOn(error, onRetry)} />
);
