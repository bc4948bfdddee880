import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { SceneState } from './sceneState';
import { useScene } from './useScene';

jest.mock('#/services/cloud/topologyRefresh', () => ({ triggerTopoInfo: async () => {} }));

test('a change that the devices already have doesn’t count as unsaved', async () => {
  const load = async () => ({ sceneName: 'Hotel' }) as SceneState;
  const { result } = renderHook(() => useScene({} as NetworkRecord, load));
  await waitFor(() => expect(result.current.scene).toBeDefined());
  const rename = (sceneName: string) => (scene: SceneState) => ({ ...scene, sceneName });

  act(() => result.current.change(rename('Written'), true));
  expect(result.current).toMatchObject({ scene: { sceneName: 'Written' }, isChanged: false });
  act(() => result.current.change(rename('Only here')));
  act(() => result.current.change(rename('Written later'), true));
  expect(result.current).toMatchObject({ scene: { sceneName: 'Written later' }, isChanged: true });
});
