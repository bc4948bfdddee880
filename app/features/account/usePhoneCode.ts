import { useEffect } from 'react';
import { appActions, type Creator } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { isPhoneNumber } from './accountRules';
import { mayUseNetwork } from './mayUseNetwork';
import { tell } from './say';
import { useAccountState } from './useAccountState';
import { useCountdown } from './useCountdown';

/** Has a code sent to a phone by one of the account tasks. After a failure another can be asked for at once. */
export const usePhoneCode = (action: Creator) => {
  const { left, start, stop } = useCountdown();
  const smsMsg = useAccountState('smsMsg');
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the outcome ends the countdown
  useEffect(() => {
    if (smsMsg === 'failed') stop();
  }, [smsMsg]);

  const request = async (phone: string) => {
    if (!(await mayUseNetwork())) return;
    if (!isPhoneNumber(phone)) return tell('common.notice', I18n.t('register.phoneNumError'));
    start();
    store.dispatch(appActions.setSmsFetching(''));
    store.dispatch(action(phone));
  };
  return { left, request };
};
