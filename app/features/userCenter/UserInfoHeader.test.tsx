import { render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { store } from '#/core/store/store';
import { UserInfoHeader } from './UserInfoHeader';

const HOUR_MS = 3600000;

test.each([
  [50, 'Not activated yet. 2 days left'],
  [20, 'Not activated yet. Less than a day left'],
  [undefined, 'Not activated yet'],
])('an account that ends in %s hours unless it is activated', async (hours, text) => {
  render(
    <Provider store={store}>
      <UserInfoHeader isActivate={false} expiredTime={hours && Date.now() + hours * HOUR_MS} />
    </Provider>,
  );
  await screen.findByText(text);
});
