import type { Query } from '@tanstack/react-query';
import { Constant } from '#/core/constants/Constant';
import { commonDelay } from '#/core/helpers/time';
import { currentNav, innermostRoute, navigate } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { kvStorage } from '#/core/storage/kvStorage';
import { appActions } from '#/core/store/actions';
import { persistor, store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { updateSysLogSingleton } from '#/core/telemetry/sysLog';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { completeTexts, setLanguage } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { olderBridgeProjects, openBridgeProjects } from '#/features/legacyBridges';
import { openProject } from '#/features/projectHome';
import { initEngines, openProjectsWith } from '#/features/search';
import { networkStore } from '#/model/store/networkStore';
import { syncAfterReturn } from '#/model/sync/renewal';
import { type AppState, addAppStateListener, addShakeListener, getPhoneLocale } from '#/platform/phone';
import { addConnectionListener, type Connection } from '#/platform/reachability';
import { startListener } from '#/platform/screenshot';
import { recordAuthProfile } from '#/services/cloud/authProfile';
import { gethomeData } from '#/services/cloud/homeContent';
import { initApOui, initSpeedTest } from '#/services/device/measurement';
import { showScreenshot } from './screenshotWindow';

/**
 * Keys of reads that show the present state, each with the third part of the key where only some of them do: 'true' or
 * 'cloud' means through the cloud. Data that was read on site stays: the phone may have left the site.
 */
const momentaryReads = [
  ['device', 'cloud'],
  ['devices', 'cloud'],
  ['clients', 'true'],
  ['wifi', 'true'],
  ['bridges', 'cloud'],
  ['netCameras', 'traffic'],
  ['netCameras', 'state'],
  ['netCameras', 'remoteAccess'],
  ['netCameras', 'groups'],
  ['netCameras', 'port'],
  ['netCameras', 'alarms'],
  ['switchPorts'],
  ['switchAlarms'],
  ['alarms of all networks'],
  ['upgrade', 'log'],
  ['community'],
  ['tunnelTargets'],
  ['nearby'],
  ['request to join'],
  ['request for authorisation'],
  ['service provider'],
];

const isMomentary = ({ queryKey }: Query) =>
  momentaryReads.some(([name, part]) => queryKey[0] === name && (!part || queryKey[2] === part));

/**
 * Matches the read of a project's state. It is renewed later than the others, once the connection is up: during a
 * restart, a failed read would count devices as offline.
 */
const isProjectState = ({ queryKey }: Query) => queryKey[0] === 'network' && queryKey[2] === 'cloud';

/** Reads again what may have changed while the user or the connection was away. */
const renewPages = async () => {
  await queryClient.invalidateQueries({ predicate: isMomentary });
  // A phone that has slept may have a connection only now.
  await commonDelay(3000);
  const isDue = (query: Query) => isProjectState(query) || (isMomentary(query) && query.state.status === 'error');
  await queryClient.invalidateQueries({ predicate: isDue });
};

const isListInFront = () => innermostRoute(currentNav())?.routeName === 'Project';

/** The user or the connection is back. */
const onReturn = () => {
  void syncAfterReturn(isListInFront);
  void renewPages();
};

const onConnection = ({ isConnected }: Connection) => {
  if (isConnected) onReturn();
};

const logMissingCode = (error: unknown) => console.log('code not loaded', error);

let lastState: AppState = 'inactive';

const onAppState = (state: AppState) => {
  if (state === lastState) return;
  lastState = state;
  console.log('application', state);
  if (state === 'background') trackEvent(eventRecords.evBackGround);
  if (state !== 'active') return;
  trackEvent(eventRecords.evActive);
  import('./refresh').then(({ onFront }) => onFront(innermostRoute(currentNav())?.routeName), logMissingCode);
  onReturn();
};

/** Takes the language that the user has chosen, or else the phone's. */
export const findLanguage = async () => {
  const chosenLanguage = await kvStorage.readData<string>('appLanguage').catch(() => undefined);
  const phoneLanguage = getPhoneLocale();
  console.log('language of the phone', phoneLanguage, 'chosen', chosenLanguage);
  await setLanguage(chosenLanguage ?? phoneLanguage).catch((error) => console.log('language not loaded', error));
};

/** Runs once, when the first screen is visible. */
export const beginWork = () => {
  void networkStore.loading;
  // The phone may end the application while it is in the background.
  addAppStateListener((state) => {
    if (state === 'background') void persistor.flush();
  });
  if (Constant.isHomeApp()) return;
  trackEvent(eventRecords.evEnterApp);
  void recordAuthProfile();
  addAppStateListener(onAppState);
  addConnectionListener(onConnection);
};

/**
 * Begins what the application does besides its screens, once the first one is visible: loads tables and stored
 * projects, and listens for screenshots and for the user shaking the phone. Returns a function that ends this.
 */
export const onMount = () => {
  store.dispatch(appActions.setFetching(false));
  completeTexts().catch(logMissingCode);
  // The first screen does not wait for this large table.
  const vendorTimer = setTimeout(initApOui, 3000);
  initSpeedTest();
  if (Constant.isHomeApp()) void gethomeData();
  else {
    void openBridgeProjects();
    initEngines();
    openProjectsWith(openProject, olderBridgeProjects.list);
  }
  startListener(({ uri }) => {
    // The user may report what the screenshot shows.
    updateSysLogSingleton();
    showScreenshot(uri);
  });
  const shakeListener = addShakeListener(() =>
    kvStorage.load<{ shakeEvent?: boolean }>('shakeEvent', (status, value) => {
      if (status === 1 && value?.shakeEvent && !overlays.list().length) navigate('Suggestion');
    }),
  );
  return () => {
    clearTimeout(vendorTimer);
    shakeListener.remove();
  };
};
