import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen } from '@testing-library/react-native';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { onSite } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import AclUserList from './AclUserList';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('../terminals/ClientList', () => ({ ClientList: ({ notice }: { notice: unknown }) => notice }));

const sim = useSimulator();

test('a user who is signed out reads on site why the rules are missing, and can sign in', async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  sim.world.newPhone.ssid = 'MapleStreet';
  const params = { network: await onSite(sim, 'maplestreet001'), fromNimbo: false };
  store.dispatch(appActions.setNimboAuth({ account: '' }));
  render(
    <QueryClientProvider client={queryClient}>
      <AclUserList route={{ key: 'a', name: 'AclUserList', params }} />
    </QueryClientProvider>,
  );
  await screen.findByText(/^The rules could not be read.*signed out/, {}, { timeout: 10000 });
  screen.getByRole('button', { name: 'Sign in' });
  queryClient.clear();
});
