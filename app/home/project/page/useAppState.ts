import { useEffect, useRef } from 'react';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { shareProject } from '#/model/share/shareProject';
import { addAppStateListener } from '#/platform/phone';
import { addConnectionListener } from '#/platform/reachability';
import { showSharedHome } from '../homes/showSharedHome';

/** Offers the user a home that is being shared with him, and shows it once he has accepted it. */
const offerHome = (renew: () => Promise<unknown>) => shareProject((accepted) => showSharedHome(renew, accepted));

/**
 * Calls `onReturn` when the user returns to the application or the phone is connected again. After a login and on each
 * return, offers homes that are being shared with the user; `renew` reads the homes after he has accepted one.
 */
export const useAppState = (account: string, onReturn: () => void, renew: () => Promise<unknown>) => {
  const callbacks = useRef({ onReturn, renew });
  callbacks.current = { onReturn, renew };
  useEffect(() => {
    if (account) void offerHome(() => callbacks.current.renew());
  }, [account]);
  useEffect(() => {
    const listeners = [
      addAppStateListener((state) => {
        if (state === 'background') trackEvent(eventRecords.evBackGround);
        if (state !== 'active') return;
        trackEvent(eventRecords.evActive);
        void offerHome(() => callbacks.current.renew());
        callbacks.current.onReturn();
      }),
      addConnectionListener(({ isConnected }) => {
        if (isConnected) callbacks.current.onReturn();
      }),
    ];
    return () => {
      for (const listener of listeners) listener.remove();
    };
  }, []);
};
