import { I18n } from '#/core/text/I18n';
import { Notice } from './Notice';
import { recoveryAction } from './recoveryAction';

/** Stands above what was read earlier and could not be renewed. */
export const StaleNotice = ({ error, onRetry }: { error: unknown; onRetry: () => unknown }) => (
  <Notice text={I18n.t('components.notRenewed')} {...recoveryAction(error, onRetry)} />
);
