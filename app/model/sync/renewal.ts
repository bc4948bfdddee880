import { commonDelay } from '#/core/helpers/time';
import { untilDone } from '#/core/storage/untilDone';
import { store } from '#/core/store/store';
import { isAnySentAway } from '#/model/devices/sentAway';
import { networkStore } from '#/model/store/networkStore';
import { isListWhole, syncNetworks } from './syncNetworks';
import { syncEnd } from './syncRun';

// When installers' projects are synchronised again without the user asking for it:
//
// - The application or the connection is back: at once, and after 3 seconds if that has failed.
// - The cloud still lacks a project that was made offline: after 5 seconds, then at growing intervals of up to a minute.
// - The user returns to the list: if it is older than 2 minutes. `start/refresh.ts` reads his own projects each time.
// - The list stays open: when the Internet is back, and every 20 minutes. Every 2 minutes while a part of it is missing,
//   or while devices are coming back to the cloud.

/** A phone that has slept may need this long to get a connection. */
const LATE_CONNECTION_MS = 3000;

/** Shorter than the time after which the states of projects count as unknown. */
const INTERVAL_MS = 20 * 60000;

const SHORT_INTERVAL_MS = 2 * 60000;

/** Once the Internet is back, devices may need this long to reach the cloud again. */
const DEVICE_RETURN_MS = 10 * 60000;

/** Repeats the sending of projects that were made offline: the cloud may fail just as the connection returns. */
const sendAgain = untilDone(
  () => syncNetworks(true),
  () => !networkStore.hasUnSyncNetwork() || !store.getState().app.nimboAuth,
);

/** Sends projects that were made offline to the cloud, whichever screen is in front. */
const sendProjects = () => {
  if (!networkStore.hasUnSyncNetwork()) return;
  void syncNetworks(true);
  sendAgain();
};

/**
 * Call it when the application or the connection is back. Reads the list of projects if it is in front, and sends those
 * that were made offline.
 */
export const syncAfterReturn = async (isListInFront: () => boolean) => {
  if (isListInFront()) void syncNetworks();
  sendProjects();
  await commonDelay(LATE_CONNECTION_MS);
  await syncEnd();
  if (isListInFront() && !isListWhole('own')) void syncNetworks();
};

/** Decides when the list that is open is renewed. The page tells it what happens. */
export const createListTimer = () => {
  let renewedAt = 0;
  let hasInternet: boolean | undefined;
  let internetBackAt = 0;
  const ageMs = () => Date.now() - renewedAt;
  // The phone often uses the Internet of a project, whose devices seem to be offline until the list is renewed.
  const mayDevicesReturn = () => isAnySentAway() || Date.now() - internetBackAt < DEVICE_RETURN_MS;
  return {
    noteRenewal: () => {
      renewedAt = Date.now();
    },

    /**
     * Returns whether the list is due, now that the Internet is there or not. `isThere`: undefined until that is known.
     * `isWhole`: whether the cloud has returned all of the list.
     */
    noteInternet: (isThere: boolean | undefined, isWhole: () => boolean): boolean => {
      const isBack = !!isThere && hasInternet === false;
      if (isBack) internetBackAt = Date.now();
      hasInternet = isThere;
      // It may also have been missing just before the first check, while the list was read.
      return isBack || (!!isThere && !isWhole());
    },

    /** Calls `renew` whenever the list is due while it is in front. Returns a function that ends this. */
    watch: (isWhole: () => boolean, renew: () => void) => {
      if (ageMs() > SHORT_INTERVAL_MS) renew();
      const interval = setInterval(() => {
        if (ageMs() >= INTERVAL_MS || !isWhole() || mayDevicesReturn()) renew();
      }, SHORT_INTERVAL_MS);
      return () => clearInterval(interval);
    },
  };
};
