import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { Empty } from './Empty';
import { LockContext } from './fieldContext';
import { recoveryAction } from './recoveryAction';

type Props = {
  /** What could not be done: "The clients could not be read". */
  title?: string;
  /** The reason, by default that of `error`. */
  message?: string;
  error?: unknown;
  onRetry?: () => void;
  /** Without a card of its own. */
  bare?: boolean;
};

/** Says what has failed, perhaps why, and offers the next step, in a locked form, too. */
export const Failure = ({ title, message, error, onRetry, bare }: Props) => (
  <LockContext.Provider value={false}>
    <Empty
      icon="cloud-off-outline"
      title={title ?? I18n.t('components.couldNotRead')}
      text={message ?? reasonOf(error)}
      {...recoveryAction(error ?? { message }, onRetry)}
      bare={bare}
    />
  </LockContext.Provider>
);
