import { renderHook, waitFor } from '@testing-library/react-native';
import { useTurn } from './useTurn';

let mockFocused = true;
jest.mock('#/core/inFront', () => ({ useIsInFront: () => mockFocused }));

test('pop-ups come one after another, and one whose page is covered doesn’t delay the others', async () => {
  mockFocused = false;
  const covered = renderHook(useTurn, { initialProps: true });
  mockFocused = true;
  const first = renderHook(useTurn, { initialProps: true });
  const second = renderHook(useTurn, { initialProps: true });
  covered.rerender(true);
  const shown = () => [covered, first, second].map(({ result }) => result.current);
  expect(shown()).toEqual([false, true, false]);
  first.rerender(false);
  await waitFor(() => expect(shown()).toEqual([false, false, true]));
  second.unmount();
  await waitFor(() => expect(covered.result.current).toBe(true));
});
