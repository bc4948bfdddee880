import { renderHook } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { useWayBack } from './useWayBack';

jest.mock('#/core/navigation', () => ({ useBackButton: () => {}, useUnsaved: () => {} }));

test('the question about unsaved changes closes once they have been saved', () => {
  const { result, rerender, unmount } = renderHook(
    ({ isChanged }: { isChanged: boolean }) => useWayBack({ key: 'form' }, isChanged),
    { initialProps: { isChanged: true } },
  );
  for (const save of [() => rerender({ isChanged: false }), unmount]) {
    rerender({ isChanged: true });
    result.current?.();
    expect(overlays.list()).toHaveLength(1);
    save();
    expect(overlays.list()).toEqual([]);
  }
});
