import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { Provider } from 'react-redux';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { queryClient } from '#/core/useRead';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import ActivateAccount from './ActivateAccount';
import ChangePhoneBind from './ChangePhoneBind';

const sim = useSimulator();
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));

const HOUR_MS = 3600000;

const open = (page: ReactElement) =>
  render(
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <OverlayHost>{page}</OverlayHost>
      </QueryClientProvider>
    </Provider>,
  );

beforeEach(() => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
});
afterEach(() => queryClient.clear());

test.each([
  [50, '2 days left', true],
  [5, 'Not activated yet. Less than a day left', true],
  [undefined, 'Not activated yet', false],
])('an account that ends in %s hours unless it is activated', async (hours, text, hasEnd) => {
  const login = { account: 'new@example.com', isActivate: false, expiredTime: hours && Date.now() + hours * HOUR_MS };
  store.dispatch(appActions.setNimboAuth(login as NimboAuth));
  open(<ActivateAccount visible onClose={() => {}} />);
  await screen.findByText(text);
  expect(screen.queryAllByText(/^Ends on: \d{4}-/)).toHaveLength(hasEnd ? 1 : 0);
  expect(screen.queryByText(/\b0\b/)).toBeNull();
});

test('no code is sent to the number that is linked already, and the error stays until the number is changed', async () => {
  await signIn();
  open(<ChangePhoneBind />);
  await screen.findByText(/^Linked now: 19900000001/);
  const press = async (name: string) => {
    fireEvent.press(screen.getByText(name));
    await act(async () => {});
  };
  const error = /already linked/;
  fireEvent.changeText(screen.getByLabelText('Number'), '+86 199 0000 0001');
  await press('Send code');
  await screen.findByText(error);
  fireEvent.changeText(screen.getByLabelText('Number'), '19900000002');
  expect(screen.queryByText(error)).toBeNull();

  fireEvent.changeText(screen.getByLabelText('Number'), '19900000001');
  await press('Link number');
  await screen.findByText(error);
  fireEvent.changeText(screen.getByLabelText('Code'), '123456');
  expect(screen.queryByText(error)).not.toBeNull();
  await press('Link number');
  await screen.findByText(error);
  expect(sim.world.letters).toEqual([]);
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
});
