/*
 * Checks that `useIsOwn` goes by the phone's address, and that it does not even ask for this
 * address when the phone is on the Wi-Fi of another network.
 */
import { renderHook, waitFor } from '@testing-library/react-native';
import { wifi } from '#/platform/wifi';
import { useSimulator } from '#/testing/simulator';
import { useIsOwn } from './reads';

useSimulator();

test('the phone knows itself by its address on the network, but not by the same address elsewhere', async () => {
  const ownPhone = { mac: '5e:00:53:00:00:01', userIp: await wifi.getIP() };
  const mainSsid = await wifi.getSSID();
  const here = renderHook(() => useIsOwn({ lnid: 'here', mainSsid }));
  await waitFor(() => expect(here.result.current(ownPhone)).toBe(true));
  // The MAC is the same as before, so this also proves that the match above came from the address.
  expect(here.result.current({ ...ownPhone, userIp: '192.168.110.40' })).toBe(false);
  const getIp = jest.spyOn(wifi, 'getIP');
  const elsewhere = renderHook(() => useIsOwn({ lnid: 'elsewhere', mainSsid: 'Bakery' }));
  // No change is expected here, so there is nothing for `waitFor` to wait for. The pause gives the
  // hook's promises time to settle; without it the checks would pass before the hook had done its
  // work.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(elsewhere.result.current(ownPhone)).toBe(false);
  expect(getIp).not.toHaveBeenCalled();
});
