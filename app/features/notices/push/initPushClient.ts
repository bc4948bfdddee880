import { call } from 'redux-saga/effects';
import { addWatcher } from '#/core/store/watchers';
import type { ExtraEvent } from '#/platform/push';
import { openPushMessage, type PushMessage } from './openPushMessage';
import { addNotificationListener, pushService } from './pushClient';

const parse = (text: string): PushMessage | undefined => {
  try {
    const message = JSON.parse(text);
    return message && typeof message === 'object' ? message : undefined;
  } catch {
    return undefined;
  }
};

const openAttachedMessage = ({ extra }: ExtraEvent) => {
  const message = extra && parse(extra);
  console.log('push message', message ? message.openMode : 'without a page');
  if (message) openPushMessage(message);
};

/** Starts the push service and listens for messages that the user opens. Once in a run. */
export const initPushClient = (crashLog = true): void => {
  const push = pushService();
  if (!push) return;
  push.init();
  if (crashLog) push.enableCrashLog();
  push.addPushMessageListener(openAttachedMessage);
  push.addDeepLinkListener(openAttachedMessage);
  addNotificationListener(({ type, extras }) => {
    console.log('push message', type);
    if (type === 'opened') openPushMessage(extras);
  });
};

addWatcher(function* () {
  yield call(initPushClient);
});
