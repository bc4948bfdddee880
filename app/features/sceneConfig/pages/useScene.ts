import { useCallback, useEffect, useRef, useState } from 'react';
import { useIsInFront } from '#/core/inFront';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { triggerTopoInfo } from '#/services/cloud/topologyRefresh';
import type { SceneState } from './sceneState';

/**
 * Tries again when the user comes back to the page after a failure: he may have solved the problem on another screen.
 */
const useRetryOnReturn = (hasFailed: boolean, retry: () => void) => {
  const isInFront = useIsInFront();
  const wasInFront = useRef(isInFront);
  useEffect(() => {
    const isBack = isInFront && !wasInFront.current;
    wasInFront.current = isInFront;
    if (isBack && hasFailed) retry();
  }, [isInFront, hasFailed, retry]);
};

/**
 * Loads a network's Wi-Fis, wired networks and applications once (together they are its scene), and keeps the user's
 * changes until he applies them. `waiting`: what the loading waits for. `hasTopo`: whether the cloud has a map of the
 * network, or undefined while it draws one.
 */
export const useScene = (network: NetworkRecord, load: (onWait: (text: string) => void) => Promise<SceneState>) => {
  const initial = useRef({ network, load }).current;
  const [state, setState] = useState<{ scene?: SceneState; isChanged: boolean }>({ isChanged: false });
  const [waiting, setWaiting] = useState('');
  const [error, setError] = useState<unknown>();
  const [attempt, setAttempt] = useState(0);
  const [hasTopo, setHasTopo] = useState<boolean>();

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt loads anew
  useEffect(() => {
    const stopFlag = { stop: false };
    /** Returns a callback that does nothing once the page is closed. */
    const whileOpen =
      <T>(callback: (value: T) => void) =>
      (value: T) => {
        if (!stopFlag.stop) callback(value);
      };
    setError(undefined);
    setHasTopo(undefined);
    initial.load(whileOpen(setWaiting)).then(
      whileOpen((scene) => {
        setState({ scene, isChanged: false });
        void triggerTopoInfo(initial.network, setHasTopo, stopFlag);
      }),
      whileOpen(setError),
    );
    return () => {
      stopFlag.stop = true;
    };
  }, [initial, attempt]);

  const retry = useCallback(() => setAttempt((count) => count + 1), []);
  useRetryOnReturn(!!error, retry);

  /** `isWritten`: the devices have the change already, so it doesn't count as unsaved. */
  const change = (edit: (scene: SceneState) => SceneState, isWritten = false) =>
    setState((current) => {
      const scene = current.scene && edit(current.scene);
      return scene === current.scene ? current : { scene, isChanged: current.isChanged || !isWritten };
    });
  return { ...state, change, waiting, error, hasTopo, retry };
};
