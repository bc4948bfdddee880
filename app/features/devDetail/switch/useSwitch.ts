import { useEffect, useState } from 'react';
import { Canceled } from '#/core/changes/Canceled';
import { useWhenInFront } from '#/core/inFront';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { openSwitch, type SwitchSession } from './session';
import { type SwitchInUse, trackSwitch } from './switchInUse';

/**
 * Reads a switch while its page is open. Returns the `session` that reads and changes it, what is read (`query`), and
 * what to show while it is read again (`busy`). If the user gives no password for the switch, the page closes.
 * `onOpen`: gets the session, which tools need.
 */
export const useSwitch = (device: SwitchInUse, key: (string | number)[], onOpen: (session: SwitchSession) => void) => {
  const [busy, setBusy] = useState('');
  const [session] = useState(() => openSwitch(device, key, setBusy));
  const query = useRead(key, session.load);

  useEffect(() => {
    session.stopFlag.stop = false;
    onOpen(session);
    trackSwitch(device, I18n.t('devDetail.enterSwDetail'));
    return () => {
      session.stopFlag.stop = true;
    };
  }, [session, device, onOpen]);

  // Another switch's page may have put its ports into the store.
  useWhenInFront(true, session.publish);
  const { error, isFetching } = query;
  // A read that is under way may ask for the password again.
  useWhenInFront(!isFetching && error instanceof Canceled, () => back());

  return { session, query, busy };
};
