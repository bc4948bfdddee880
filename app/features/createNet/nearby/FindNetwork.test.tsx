import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import FindNetwork from './FindNetwork';
import { isDeviceBehind } from './lookNearby';

let mockPhoneSsid = '';
jest.mock('#/services/device/phoneWifi', () => ({ readCurrentSsid: async () => mockPhoneSsid }));
jest.mock('./lookNearby', () => ({ isDeviceBehind: jest.fn(async () => true), scanNearby: async () => [] }));
jest.mock('#/components/network/mayUseWifi', () => ({ mayUseWifi: async () => true }));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
const mockNavigate = jest.fn();
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  navigate: (...args: unknown[]) => mockNavigate(...args),
}));
afterEach(() => queryClient.clear());

const press = (key: string) => fireEvent.press(screen.getByText(I18n.t(key)));
const findOffer = (name: string) => screen.findByText(I18n.t('FindDev.connectBoktaTip1', { name }));
const findNothing = () => screen.findByText(I18n.t('FindDev.noBoktaNet'));
const openPage = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <FindNetwork />
    </QueryClientProvider>,
  );

test('a device’s Wi-Fi that the phone has joined meanwhile is offered, even after another one was declined', async () => {
  openPage();
  await findNothing();
  mockPhoneSsid = '@Tolvar-m0001';
  press('common.refreshing');
  await findOffer('@Tolvar-m0001');
  press('FindDev.otherNet');
  await findNothing();
  press('common.refreshing');
  await findNothing();
  mockPhoneSsid = '@Tolvar-m0002';
  press('common.refreshing');
  await findOffer('@Tolvar-m0002');

  // The page also reads by itself, such as when the user returns to it.
  const readAgain = () => act(() => queryClient.refetchQueries());
  jest.mocked(isDeviceBehind).mockClear();
  await readAgain();
  expect(isDeviceBehind).not.toHaveBeenCalled();
  mockPhoneSsid = '@Tolvar-m0003';
  await readAgain();
  await findOffer('@Tolvar-m0003');
});

test('only the Wi-Fi that the phone is still on is set up', async () => {
  mockPhoneSsid = '@Tolvar-m0001';
  openPage();
  await findOffer('@Tolvar-m0001');
  // The user presses before the page has seen that the phone has left.
  mockPhoneSsid = '@Tolvar-s0002';
  press('FindDev.startMana');
  await findOffer('@Tolvar-s0002');
  expect(mockNavigate).not.toHaveBeenCalled();
  press('FindDev.startMana');
  await waitFor(() => expect(mockNavigate).toHaveBeenCalledTimes(1));
  expect(mockNavigate.mock.lastCall).toMatchObject(['FindNetTopo3', { SSID: '@Tolvar-s0002' }]);
});

test('the page follows the phone from one Wi-Fi to the next', async () => {
  jest.useFakeTimers();
  const wait = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
  const isOffered = (name: string) => !!screen.queryByText(I18n.t('FindDev.connectBoktaTip1', { name }));
  mockPhoneSsid = '@Tolvar-m0001';
  openPage();
  await wait(100);
  expect(isOffered('@Tolvar-m0001')).toBe(true);
  // Between two Wi-Fis, the phone is on none.
  mockPhoneSsid = '';
  await wait(5000);
  expect(isOffered('@Tolvar-m0001')).toBe(true);
  mockPhoneSsid = '@Tolvar-m0002';
  await wait(5000);
  expect(isOffered('@Tolvar-m0002')).toBe(true);
  mockPhoneSsid = 'BirchRoad7';
  jest.mocked(isDeviceBehind).mockResolvedValueOnce(false);
  await wait(5000);
  expect(screen.getByText(I18n.t('FindDev.noBoktaNet'))).toBeTruthy();
  jest.useRealTimers();
});
