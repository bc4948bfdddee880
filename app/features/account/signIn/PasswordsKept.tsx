import { Text } from 'react-native';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { networkStore } from '#/model/store/networkStore';
import { isOwnedBy } from '#/model/store/ownership';
import { useAccountState } from '../shared/useAccountState';

const hasPasswordsOf = (account: string): boolean => {
  const isHis = isOwnedBy(account);
  return networkStore.queryNetwork({ filter: (network) => isHis(network) && !!network.kestroPassword }).length > 0;
};

/** Warns on a login page that device passwords are lost if another user signs in: the cloud doesn't have them. */
export function PasswordsKept() {
  const login = useAccountState('nimboAuth');
  const account = useAccountState('owner');
  if (login || !account || !hasPasswordsOf(account)) return null;
  return <Text style={type.note}>{I18n.t('login.passwordsKept', { account })}</Text>;
}
