import { AppState, type AppStateStatus } from 'react-native';
import { addAppStateListener } from './index';

jest.mock('expo-media-library', () => ({}));

test('a user whom the system asks something has not left the application', () => {
  const onChange = jest.fn();
  const listen = jest.spyOn(AppState, 'addEventListener');
  addAppStateListener(onChange);
  const change = listen.mock.calls[0]?.[1] as (state: AppStateStatus) => void;
  for (const state of ['inactive', 'active', 'inactive', 'background', 'active'] as const) change(state);
  expect(onChange.mock.calls).toEqual([['background'], ['active']]);
});
