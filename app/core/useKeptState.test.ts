import { act, renderHook } from '@testing-library/react-native';
import { useKeptState } from './useKeptState';

/** Opens a screen with one field. */
const openField = (owner: object | undefined, first = '') => {
  const screen = renderHook(({ name }: { name: string }) => useKeptState(owner, name, () => first), {
    initialProps: { name: 'account' },
  });
  const value = () => screen.result.current[0];
  const type = (text: string) => act(() => screen.result.current[1]((current) => current + text));
  return { ...screen, value, type };
};

test('what was typed is there when the screen opens again, for the same owner and field only', () => {
  const router = {};
  const field = openField(router, 'linden');
  field.type('@');
  field.type('isp');
  expect(field.value()).toBe('linden@isp');
  field.rerender({ name: 'password' });
  expect(field.value()).toBe('linden');
  field.unmount();
  expect(openField(router).value()).toBe('linden@isp');
  expect(openField({}).value()).toBe('');
});

test('a field that the user has left as it was begins with its present first value; without an owner, all do', () => {
  const router = {};
  openField(router, 'old').unmount();
  expect(openField(router, 'new').value()).toBe('new');
  const field = openField(undefined);
  field.type('secret');
  expect(field.value()).toBe('secret');
  field.unmount();
  expect(openField(undefined).value()).toBe('');
});
