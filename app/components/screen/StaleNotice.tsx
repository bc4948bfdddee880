import { I18n } from '#/core/text/I18n';
import { LateNotice } from './LateNotice';
import { recoveryAction } from './recoveryAction';

/** Says that the page's data could not be renewed. */
export const StaleNotice = ({ error, onRetry }: { error: unknown; onRetry: () => unknown }) => (
  <LateNotice text={I18n.t('components.notRenewed')} {...recoveryAction(error, onRetry)} />
);
