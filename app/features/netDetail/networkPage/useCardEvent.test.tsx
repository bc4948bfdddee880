import { NavigationContext } from '@react-navigation/native';
import { renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { appEvents } from '#/core/events';
import { useCardEvent } from './useCardEvent';

test('of two pages of a network only the one in front does what its cards ask for, also right after it is back', () => {
  let front = 'cloud';
  const open = (page: string) => {
    const onEvent = jest.fn();
    const navigation = { isFocused: () => front === page } as never;
    const wrapper = ({ children }: { children: ReactNode }) => (
      <NavigationContext value={navigation}>{children}</NavigationContext>
    );
    renderHook(() => useCardEvent('listenDoToolbox', onEvent), { wrapper });
    return onEvent;
  };
  const pages = [open('site'), open('cloud')];
  appEvents.emit('listenDoToolbox', { key: 'dhcp_snooping' });
  front = 'site';
  appEvents.emit('listenDoToolbox', { key: 'vlan' });
  expect(pages.map(({ mock }) => mock.calls)).toEqual([[[{ key: 'vlan' }]], [[{ key: 'dhcp_snooping' }]]]);
});
