import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { currentAccessOf, newRule } from '#/model/clients/aclRules';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { ChildCard } from './ChildCard';
import { OffTimes } from './OffTimes';
import { firstTabClientsKey, guardKey } from './useGuarded';

let mockChoice = 0;
jest.mock('#/components/kit/ActionSheet', () => ({
  ActionSheet: { showActionSheetWithOptions: (_: object, choose: (index: number) => void) => choose(mockChoice) },
}));
jest.mock('#/components/overlay/askBefore', () => ({ askBefore: (_: object, act: () => void) => act() }));
jest.mock('#/features/clients', () => ({ useClients: () => ({ data: undefined }), MakerTile: () => null }));
const mockNavigate = jest.fn();
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  navigate: (...args: unknown[]) => mockNavigate(...args),
}));
jest.mock('./changeGuard', () => ({ setTemporaryAccess: async () => {}, endGuard: async () => {} }));
afterEach(() => queryClient.clear());

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

const network = {
  lnid: 'home',
  masterList: [{ productType: 'WIM', softwareVersion: 'X62' }],
} as unknown as NetworkRecord;
const client = { mac: '3a62.0c00.0563', alias: 'Leo', isConfigAcl: true, guardInfo: {} } as AclStaInfo;

/** Both the guard's pages and the first tab have read the client before. */
const keys = [guardKey(network), [...firstTabClientsKey(network), 'true']];
const cacheClient = () => {
  for (const key of keys) queryClient.setQueryData(key, { staList: [client] });
};
const lists = () => keys.map((key) => queryClient.getQueryData<{ staList: AclStaInfo[] }>(key)?.staList[0]);

test.each([
  ['went off the Internet', 0, 'guardKid.turnOff', [true, true]],
  ['was freed', 1, 'guardKid.more', [false, false]],
])('a client that %s a moment ago is shown so on the pages below, too', async (_, choice, button, marks) => {
  mockChoice = choice;
  cacheClient();
  render(<ChildCard {...{ network, client }} />, { wrapper });
  fireEvent.press(screen.getByRole('button', { name: I18n.t(button, { name: 'Leo' }) }));
  const marksOf = (currentClient?: AclStaInfo) => [
    currentClient?.isConfigAcl,
    currentAccessOf(currentClient?.guardInfo) === 'off',
  ];
  await waitFor(() => expect(lists().map(marksOf)).toEqual([marks, marks]));
});

test('a new bedtime is listed once, even if it was read before it is reported', async () => {
  cacheClient();
  render(<OffTimes {...{ network, client }} fromNimbo />, { wrapper });
  fireEvent.press(screen.getByText(I18n.t('guardKid.addTimes')));
  const [, { loadData }] = mockNavigate.mock.lastCall;
  const bedtime = newRule({ mac: client.mac, type: 'cycle', tmngtName: 'SELF_DEFINED' });
  await act(async () => {
    loadData(bedtime);
    loadData(bedtime);
  });
  expect(lists().map((currentClient) => currentClient?.guardInfo?.ruleList)).toEqual([
    [expect.anything()],
    [expect.anything()],
  ]);
});
