import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { ChildCard } from './ChildCard';
import { isDisconnected } from './guarded';
import { useGuarded } from './useGuarded';

let mockChoice = 0;
jest.mock('#/components/kit/ActionSheet', () => ({
  ActionSheet: { showActionSheetWithOptions: (_: object, choose: (index: number) => void) => choose(mockChoice) },
}));
jest.mock('#/components/overlay/askBefore', () => ({ askBefore: (_: object, act: () => void) => act() }));
jest.mock('#/features/clients', () => ({ useClients: () => ({ data: undefined }), MakerTile: () => null }));
jest.mock('./changeGuard', () => ({ setForNow: async () => {}, endGuard: async () => {} }));
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));
afterEach(() => queryClient.clear());

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test.each([
  ['went off the Internet', 0, 'guardKid.turnOff', [true, true]],
  ['was freed', 1, 'guardKid.more', [false, false]],
])('who %s a moment ago stands so on the pages below, too', async (_, choice, button, marks) => {
  mockChoice = choice;
  const network = {
    lnid: 'home',
    masterList: [{ productType: 'WIM', softwareVersion: 'X62' }],
  } as unknown as NetworkRecord;
  const client = { mac: '3a62.0c00.0563', alias: 'Leo', isConfigAcl: true, guardInfo: {} } as AclStaInfo;
  const { result } = renderHook(() => useGuarded(network, [client]), { wrapper });
  // The page may close before it is drawn again.
  const { latest } = result.current;
  const onChanged = jest.fn();
  render(<ChildCard {...{ network, client, onChanged }} onEnded={() => {}} />, { wrapper });
  fireEvent.press(screen.getByRole('button', { name: I18n.t(button, { name: 'Leo' }) }));
  await waitFor(() => expect(onChanged).toHaveBeenCalled());
  const [now] = latest() ?? [];
  expect([now?.isConfigAcl, !!now && isDisconnected(now)]).toEqual(marks);
});
