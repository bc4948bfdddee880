import { NavigationContext } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { render } from '@testing-library/react-native';
import type { ContextType, ReactElement } from 'react';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';

/** The screen is in front. */
const navigation = {
  isFocused: () => true,
  addListener: () => () => {},
  setOptions: () => {},
  setParams: () => {},
} as unknown as ContextType<typeof NavigationContext>;

/**
 * Prepares tests of screens: an installer is signed in and on the office's Wi-Fi. Returns the simulator, the connection
 * to the devices (`line`), which a test can let fail, and a function that shows a screen.
 */
export const useScreenOnSite = () => {
  const sim = useSimulator();
  const line = useFaultyLine(sim, '/lan');
  beforeAll(async () => {
    for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
    sim.world.newPhone.ssid = 'MapleStreet';
    await signIn();
  });
  afterAll(() => queryClient.clear());
  const show = (element: ReactElement) =>
    render(
      <NavigationContext.Provider value={navigation}>
        <QueryClientProvider client={queryClient}>{element}</QueryClientProvider>
      </NavigationContext.Provider>,
    );
  return { sim, line, show };
};
