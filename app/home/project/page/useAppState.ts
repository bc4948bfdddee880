import { useEffect, useRef } from 'react';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { shareProject } from '#/model/share/shareProject';
import { addAppStateListener } from '#/platform/phone';
import { addConnectionListener } from '#/platform/reachability';

/** While the home page stands: notes when the application leaves and returns, and looks whether somebody offers a home. */
export const useAppState = (account: string, onReturn: () => void) => {
  useEffect(() => {
    if (account) void shareProject();
  }, [account]);
  const latest = useRef(onReturn);
  latest.current = onReturn;
  useEffect(() => {
    const listeners = [
      addAppStateListener((state) => {
        if (state === 'background') trackEvent(eventRecords.evBackGround);
        if (state !== 'active') return;
        trackEvent(eventRecords.evActive);
        void shareProject();
        latest.current();
      }),
      addConnectionListener(({ isConnected }) => {
        if (isConnected) latest.current();
      }),
    ];
    return () => {
      for (const listener of listeners) listener.remove();
    };
  }, []);
};
