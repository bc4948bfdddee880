import { fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import type { Routes } from '#/core/navigation';
import { store } from '#/core/store/store';
import { HomeClients } from './HomeClients';

const opened: Routes['HomeStaInfo'][] = [];
const mockOpen = (params: Routes['HomeStaInfo']) => opened.push(params);
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  navigate: (_: string, params: Routes['HomeStaInfo']) => mockOpen(params),
}));
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));

const tablet = { mac: '3a62.0c00.0563', alias: 'Leo', onlineStatus: 'ON' };

test.each([
  ['with its guards is taken as it comes back', {}, ['takeGuards']],
  ['from before the router has answered says nothing of guards', { isEarly: true }, ['renew']],
  ['whose guards could not be read says nothing of them', { isUnmarked: true }, ['renew']],
])('a list of clients %s', (_, marks, told) => {
  const calls: string[] = [];
  const clients = {
    read: { data: { staList: [tablet], ...marks } },
    takeGuards: () => calls.push('takeGuards'),
    renew: () => calls.push('renew'),
  };
  const props = { home: { lnid: 'home' }, tab: { value: 'all', holds: () => true }, clients };
  render(
    <Provider store={store}>
      <HomeClients {...(props as never as Parameters<typeof HomeClients>[0])} />
    </Provider>,
  );
  fireEvent.press(screen.getByText('Leo'));
  opened.at(-1)?.guardCb?.({ name: 'online_guard', staList: [tablet], isRefresh: true });
  expect(calls).toEqual(told);
});
