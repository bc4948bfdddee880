import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { queryClient } from '#/core/useRead';
import EditKestroPassword from '#/features/netSettings/wifi/EditKestroPassword';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import BridgeMgrPasswordConfig from './BridgeMgrPasswordConfig';

const mockBack = jest.fn();
let mockWrite: Promise<void>;
jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), back: () => mockBack() }));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('../access/useBridge', () => ({ ...jest.requireActual('../access/useBridge'), useBridge: () => () => {} }));
jest.mock('./changePassword', () => ({ changePassword: () => mockWrite }));
jest.mock('#/model/settings/setNetworkPassword', () => ({ setNetworkPassword: () => mockWrite }));

const network = { lnid: 'quarry', kestroPassword: 'Quarry-2025' } as NetworkRecord;
const target = { network, fromNimbo: true, deviceInfo: { weburl: '' }, bridges: [] };
const forms = {
  devices: <EditKestroPassword route={{ key: 'a', name: 'EditKestroPassword', params: target }} />,
  bridges: <BridgeMgrPasswordConfig route={{ key: 'b', name: 'BridgeMgrPasswordConfig', params: target }} />,
};

/** Opens a form, and types a password. */
const fillIn = (form: keyof typeof forms, password: string) => {
  render(<QueryClientProvider client={queryClient}>{forms[form]}</QueryClientProvider>);
  fireEvent.changeText(screen.getByDisplayValue(/^/), password);
};

test.each([
  ['devices', 'bridges', 0],
  ['bridges', 'devices', 0],
  ['devices', 'devices', 1],
  ['bridges', 'bridges', 1],
] as const)('a new password for the %s, while the form for the %s is open', async (savedForm, openForm, closings) => {
  mockBack.mockReset();
  let end = () => {};
  mockWrite = new Promise((resolve) => {
    end = resolve;
  });
  fillIn(savedForm, 'Quarry-2026');
  fireEvent.press(screen.getByRole('button', { name: 'Save' }));
  screen.unmount();
  fillIn(openForm, 'Quarry-2027');
  await act(async () => end());
  expect(mockBack).toHaveBeenCalledTimes(closings);
  const messages = overlays.list().map(({ entry }) => entry.kind === 'toast' && entry.text);
  expect(messages.includes('The bridges that answer have their new password.')).toBe(savedForm === 'bridges');
  for (const { id } of overlays.list()) overlays.close(id);
  screen.unmount();
  queryClient.clear();
});
