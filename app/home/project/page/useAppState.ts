import { useEffect, useRef } from 'react';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { shareProject } from '#/model/share/shareProject';
import { addAppStateListener } from '#/platform/phone';
import { addConnectionListener } from '#/platform/reachability';
import { showSharedHome } from '../homes/showSharedHome';

/**
 * Calls `onReturn` when the application or the connection returns. Offers homes that are shared with the user; `renew` reads the
 * homes after he has accepted one.
 */
export const useAppState = (account: string, onReturn: () => void, renew: () => Promise<unknown>) => {
  const latest = useRef({ onReturn, renew });
  latest.current = { onReturn, renew };
  useEffect(() => {
    if (account) void shareProject(() => showSharedHome(latest.current.renew));
  }, [account]);
  useEffect(() => {
    const listeners = [
      addAppStateListener((state) => {
        if (state === 'background') trackEvent(eventRecords.evBackGround);
        if (state !== 'active') return;
        trackEvent(eventRecords.evActive);
        void shareProject(() => showSharedHome(latest.current.renew));
        latest.current.onReturn();
      }),
      addConnectionListener(({ isConnected }) => {
        if (isConnected) latest.current.onReturn();
      }),
    ];
    return () => {
      for (const listener of listeners) listener.remove();
    };
  }, []);
};
