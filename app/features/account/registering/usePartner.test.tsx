import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '#/core/useRead';
import type { Country } from '../places/countries';
import { getVadSales, getVads } from './distributors';
import { usePartner } from './usePartner';

jest.mock('./distributors');

afterEach(() => queryClient.clear());

test('the chosen distributor and sales person stay when the lists are read again', async () => {
  jest.mocked(getVads).mockImplementation(async () => [{ companyCode: 'm', companyName: 'Meridian' }]);
  jest.mocked(getVadSales).mockImplementation(async () => [{ userId: 'rina', userName: 'Rina' }]);
  const country = { code: 'ID', name: 'Indonesia' } as Country;
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  );
  const { result } = renderHook(() => usePartner(country), { wrapper });
  act(() => result.current.toggle(true));
  await waitFor(() => expect(result.current.vads).toHaveLength(1));
  act(() => result.current.chooseVad(result.current.vads[0]));
  await waitFor(() => expect(result.current.sales).toHaveLength(1));
  act(() => result.current.chooseSale(result.current.sales[0]));

  await act(() => queryClient.refetchQueries());
  expect(result.current).toMatchObject({ vad: { companyCode: 'm' }, sale: { userId: 'rina' } });
});
