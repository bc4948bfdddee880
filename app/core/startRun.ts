import { hashKey } from '@tanstack/react-query';
import { Canceled } from '#/core/changes/Canceled';
import { overlays } from '#/core/overlays';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { keepAwake } from '#/platform/keepAwake';

type Key = readonly (string | number)[];

type PhoneRun = {
  isRunning: boolean;
  percent: number;
  /** How the run has ended. It is canceled if the user gave no answer to a question, such as for a password. */
  result?: 'done' | 'failed' | 'canceled';
  /** Why it has failed. */
  fault?: string;
};

const runs = new Map<string, PhoneRun>();

/** For `useRun`: returns the progress of a run on the phone. */
export const phoneRun = async (key: Key): Promise<PhoneRun> =>
  runs.get(hashKey(key)) ?? { isRunning: false, percent: 0 };

/**
 * Runs work that the phone itself must finish, such as sending a file to a device. It continues if its screen closes; a
 * screen that opens later follows it with `useRun(key, () => phoneRun(key), 500)`. Each `key` has one run at a time.
 * The phone stays awake meanwhile, because it sends nothing while it sleeps. If no screen shows a failure, a dialog
 * with `title` does.
 */
export const startRun = async (
  key: Key,
  title: string,
  work: (setPercent: (percent: number) => void) => Promise<unknown>,
): Promise<void> => {
  const id = hashKey(key);
  if (runs.get(id)?.isRunning) return;
  const setRun = (run: PhoneRun) => runs.set(id, run);
  // A running read may not know of this run yet.
  const renewReads = () =>
    void queryClient.cancelQueries({ queryKey: key }).then(() => queryClient.invalidateQueries({ queryKey: key }));
  setRun({ isRunning: true, percent: 0 });
  renewReads();
  const letSleep = keepAwake();
  try {
    await work((percent) => setRun({ isRunning: true, percent }));
    setRun({ isRunning: false, percent: 100, result: 'done' });
  } catch (error) {
    const fault = error instanceof Canceled ? undefined : reasonOf(error) || I18n.t('common.unknownError');
    const result = fault ? 'failed' : 'canceled';
    setRun({ isRunning: false, percent: runs.get(id)?.percent ?? 0, result, fault });
    const isOnScreen = !!queryClient.getQueryCache().find({ queryKey: key })?.isActive();
    if (fault && !isOnScreen) {
      overlays.show({ kind: 'alert', title, message: fault, buttons: [{ text: I18n.t('common.confirm') }] });
    }
  }
  letSleep();
  renewReads();
};
