import { act, render } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { PasswordsKept } from './PasswordsKept';

test('after an expired login, the account is named while the phone has passwords of its devices', async () => {
  const account = 'anna@example.com';
  store.dispatch(appActions.setNimboAuth({ key: 'login', account, userFlag: 'u' }));
  const home = await networkStore.createNetwork({ lnid: 'home', nimboUserId: account });
  const isNamed = () => {
    const page = render(<PasswordsKept />, { wrapper: (props) => <Provider store={store} {...props} /> });
    const text = page.queryByText(new RegExp(account));
    page.unmount();
    return !!text;
  };
  act(() => void store.dispatch(appActions.clearAccount(false)));
  expect(isNamed()).toBe(false);
  await networkStore.updateNetwork({ lnid: home.lnid, kestroPassword: 'flat white 7' });
  expect(isNamed()).toBe(true);
  act(() => void store.dispatch(appActions.clearAccount(true)));
  expect(isNamed()).toBe(false);
});
