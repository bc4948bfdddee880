import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { askName } from '#/components/overlay/askName';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { usesMail } from '#/features/account';
import { type AccountInfo, upDataeAccountInfo } from '#/services/cloud/accountInfo';
import { userKey, useUser } from '../../project/homes/useUser';

const MAX_NAME_LENGTH = 32;

/** Returns what is wrong with a name, or an empty text. */
const checkName = (name: string) => (name && name.length <= MAX_NAME_LENGTH ? '' : I18n.t('homeMe.nameLimit'));

/** Shows the user's name and account. He can change his name and his password here. */
export default function HomeUserCenterDetail() {
  const t = I18n.t;
  useHeader({ title: t('homeMe.detail') });
  const { account } = useUser();
  const user = useSelector(({ tamvelo }: StoreState) => tamvelo.homeUser) as Partial<AccountInfo> | null | undefined;
  const { userName = '', phone, email } = user ?? {};
  const saveName = useWrite(
    async (name: string) => {
      // Sending the same name again does no harm.
      await retryUntilAnswered(() => ensureSuccess(upDataeAccountInfo({ userName: name })));
      store.dispatch(appActions.setHomeUser({ ...user, userName: name }));
    },
    userKey(),
    () => toast.success(t('common.setSuccess')),
  );
  const askForName = () =>
    askName({ title: t('staffCompany.name'), id: account, name: userName, check: checkName, onConfirm: saveName.run });
  const changePassword = () =>
    usesMail() ? navigate('UserPasswordEn') : navigate('ResetPwd', { account: phone || account });
  return (
    <Screen>
      <Rows>
        <Row
          title={t('staffCompany.name')}
          value={userName || t('common.add')}
          disabled={saveName.isBusy}
          onPress={askForName}
        />
        <Row title={t('homeMe.account')} value={account} />
        {phone && phone !== account ? <Row title={t('homeMe.phone')} value={phone} /> : null}
        {email && email !== account ? <Row title={t('homeMe.email')} value={email} /> : null}
      </Rows>
      <Rows>
        <Row title={t('userCenterIntl.password')} onPress={changePassword} />
        {usesMail() ? null : <Row title={t('login.accountAndSecurity')} onPress={() => navigate('thirdAccountBind')} />}
      </Rows>
    </Screen>
  );
}
