import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import GuardStaList from './GuardStaList';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('./useGuarded', () => ({
  guardKey: () => ['guard'],
  useGuarded: () => ({ data: { staList: [{ mac: '3a62.0c00.0563', alias: 'Leo', onlineStatus: 'ON' }] }, pull: {} }),
}));
let mockRefuse = (_: Error) => {};
jest.mock('./changeGuard', () => ({
  startGuard: () =>
    new Promise((_, reject) => {
      mockRefuse = reject;
    }),
}));

test('while a device gets its limits, the notice stands below the list and moves no row', async () => {
  const network = { lnid: 'home', masterList: [{ onlineStatus: 'ON', devMode: 'ROUTER' }] } as unknown as NetworkRecord;
  render(
    <QueryClientProvider client={queryClient}>
      <GuardStaList route={{ params: { network } } as never} />
    </QueryClientProvider>,
  );
  fireEvent.press(screen.getByText('Leo'));
  const notice = I18n.t('guardKid.adding');
  await waitFor(() => screen.getByText(notice));
  const page = JSON.stringify(screen.toJSON());
  expect(page.indexOf(notice)).toBeGreaterThan(page.indexOf('Leo'));
  await act(async () => mockRefuse(new Error('busy')));
  await waitFor(() => expect(screen.queryByText(notice)).not.toBeOnTheScreen());
});
