import { render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useActivation } from './useActivation';

const Notice = () => useActivation(undefined).notice;

test.each([
  [20 * 3600000, 'Not activated yet. Less than a day left'],
  [undefined, 'Not activated yet'],
])('the list of projects doesn’t say that 0 days are left: %s', async (timeLeft, text) => {
  configure({ edition: 'intl' });
  const expiredTime = timeLeft && Date.now() + timeLeft;
  store.dispatch(appActions.setNimboAuth({ account: 'new@example.com', isActivate: false, remainDay: 0, expiredTime }));
  render(
    <Provider store={store}>
      <Notice />
    </Provider>,
  );
  await screen.findByText(text);
});
