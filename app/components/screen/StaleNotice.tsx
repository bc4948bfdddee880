import { I18n } from '#/core/text/I18n';
import { Notice } from './Notice';
import { recoveryAction } from './recoveryAction';

/** Shown above data that couldn't be renewed. */
export const StaleNotice = ({ error, onRetry }: { error: unknown; onRetry: () => unknown }) => (
  <Notice text={I18n.t('components.notRenewed')} {...recoveryAction(error, onRetry)} />
);
