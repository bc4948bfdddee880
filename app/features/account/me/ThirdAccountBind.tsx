import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { askBefore } from '#/components/overlay/askBefore';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useAccountState } from '../shared/useAccountState';
import { bindingsKey, bindWechat, unbindWechat, useBindings } from './bindings';
import { SignOutRow } from './SignOutRow';
import { useIsSigningOut } from './useIsSigningOut';

const TIP_MS = 3000;

/**
 * Shows whether WeChat and a phone number are linked to the account. A tap on WeChat links or unlinks it; a tap on the
 * phone number opens the page that links another one.
 */
function Bindings({ account }: { account?: string }) {
  const t = I18n.t;
  const { data, error, isFetching, refetch } = useBindings(account);
  const changeBinding = useWrite(
    async (work: () => Promise<string>) => toast.showCenterTips(await work(), TIP_MS),
    bindingsKey(account),
  );
  const fetching = changeBinding.isBusy || (isFetching && !data);

  const onUnbindPress = () => changeBinding.run(unbindWechat);
  const onToggleWechatBindPress = () => {
    if (data?.wechatState !== 'BIND') return changeBinding.run(bindWechat);
    askBefore({ title: t('login.unbindTitle'), message: t('login.unbindTip'), act: t('login.unbind') }, onUnbindPress);
  };
  const onChangePhoneBindPress = () => navigate('ChangePhoneBind');

  const wechatValue = data?.wechatState === 'BIND' ? data.wechatNickname || t('login.wechatLinked') : t('login.goBind');
  const phoneValue = data?.phoneState === 'BIND' ? data.phone : t('login.goBind');
  /** Returns the rows for WeChat and the phone number, or why they could not be read. */
  const renderBindings = () => {
    if (!data && !fetching) {
      return <Failure title={t('login.bindingsUnread')} error={error} onRetry={() => void refetch()} />;
    }
    return (
      <Rows note={t('login.bindNote')}>
        <Row
          title={t('login.wechat')}
          icon="wechat"
          iconColor={Colors.success5}
          value={fetching ? t('common.pleaseWait2') : wechatValue}
          disabled={fetching}
          onPress={onToggleWechatBindPress}
        />
        <Row
          title={t('account.phoneNumber')}
          icon="shouji2"
          value={fetching ? '–' : phoneValue}
          disabled={fetching}
          onPress={onChangePhoneBindPress}
        />
      </Rows>
    );
  };

  return (
    <Screen>
      {renderBindings()}
      <Rows>
        <SignOutRow />
      </Rows>
    </Screen>
  );
}

/**
 * Shows with what the user can sign in to his account, and the button to sign out. If no user is signed in, leads to
 * the login.
 */
export default function ThirdAccountBind() {
  const t = I18n.t;
  useHeader({ title: t('login.accountManage') });
  const login = useAccountState('nimboAuth');
  const [firstAccount] = useState(login?.account);
  const account = useIsSigningOut() ? firstAccount : login?.account;
  if (account) return <Bindings account={account} />;
  return (
    <Screen>
      <Empty
        icon="account-key"
        title={t('login.needLoginTip')}
        action={t('login.goLogin')}
        onAction={() => navigate('Login')}
      />
    </Screen>
  );
}
