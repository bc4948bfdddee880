/*
 * Mounts a stack with a screen that sets its header late, and checks that the back button survives
 * the change from `DefaultHeader` to the header of `useHeader`.
 */
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render, screen } from '@testing-library/react-native';
import { useEffect, useState } from 'react';
import { DefaultHeader } from './DefaultHeader';
import { useHeader } from './useHeader';

function DeviceList() {
  useHeader({ title: 'Devices' });
  return null;
}

/**
 * Does nothing until the effect of `LateDeviceList` replaces it with the setter.
 */
let open = () => {};

/** Shows the list only once `open` is called, as a screen whose code is still being loaded. */
function LateDeviceList() {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    open = () => setOpen(true);
  }, []);
  // While this is null, `useHeader` hasn't run, so the navigator still draws `DefaultHeader`.
  return isOpen ? <DeviceList /> : null;
}

test('“Back” stays the same button when a screen takes over its header: a finger may be on it', () => {
  const Stack = createNativeStackNavigator();
  render(
    <NavigationContainer initialState={{ index: 1, routes: [{ name: 'Home' }, { name: 'Devices' }] }}>
      <Stack.Navigator screenOptions={{ title: '', header: DefaultHeader }}>
        <Stack.Screen name="Home">{() => null}</Stack.Screen>
        <Stack.Screen name="Devices" component={LateDeviceList} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  const backBefore = screen.getByLabelText('Back');
  act(() => open());
  expect(screen.getByText('Devices')).toBeTruthy();
  // Compares identity, not looks: a header mounted anew would also have a button labelled "Back",
  // but another instance of it.
  expect(screen.getByLabelText('Back') === backBefore).toBe(true);
});
