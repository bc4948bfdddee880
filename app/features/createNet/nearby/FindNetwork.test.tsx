import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import FindNetwork from './FindNetwork';
import { isDeviceBehind } from './lookNearby';

let mockPhoneSsid = '';
jest.mock('#/services/device/phoneWifi', () => ({ readCurrentSsid: async () => mockPhoneSsid }));
jest.mock('./lookNearby', () => ({ isDeviceBehind: jest.fn(async () => true), scanNearby: async () => [] }));
jest.mock('#/components/network/mayUseWifi', () => ({ mayUseWifi: async () => true }));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
afterAll(() => queryClient.clear());

test('a device’s Wi-Fi that the phone has joined meanwhile is offered, even after another one was declined', async () => {
  const press = (key: string) => fireEvent.press(screen.getByText(I18n.t(key)));
  const findOffer = (name: string) => screen.findByText(I18n.t('FindDev.connectBoktaTip1', { name }));
  const findNothing = () => screen.findByText(I18n.t('FindDev.noBoktaNet'));
  render(
    <QueryClientProvider client={queryClient}>
      <FindNetwork />
    </QueryClientProvider>,
  );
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
