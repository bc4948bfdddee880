import { mayUseWifi } from '#/components/network/mayUseWifi';
import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { Canceled } from '#/core/changes/Canceled';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { loginAuth } from '#/features/account';
import { hasSkill, skillNames } from '#/model/skills/skillNames';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getLocationPermission, platformName, requestPermission } from '#/platform/phone';
import { interfereTest, speedTestAddListener } from '#/services/device/measurement';
import { currentOf } from '../project/homes/currentHome';
import { isInCloud, readHomes } from '../project/homes/readHomes';
import { homesKey } from '../project/homes/useHomes';
import type { HomeTool } from '../shared/HomeTools';
import { requireOnlineRouter } from '../shared/routerTrouble';
import { parseScan } from './scan';

/** Returns what the first tab last drew of the network. */
const topologyState = () =>
  (store.getState().tamvelo.homeCurNetReState ?? {}) as { topoType?: string; topoInfo?: unknown };

/**
 * Asks for the permission to see the phone's location, which a speed test needs to read the name of the Wi-Fi. Returns
 * whether the user has granted it. If not, tells him why the test can't run.
 */
const mayMeasure = async () => {
  if (platformName === 'ios') {
    const state = await getLocationPermission();
    if (state === 'reject') tell('common.notice', I18n.t('common.iosLocationRejectNotice'));
    return state !== 'reject' && state !== 'permitting';
  }
  const { success, msg } = await requestPermission({ type: 'location', tipTextPre: I18n.t('toolkit.speedTest') });
  if (!success) toast.showCenterTips(msg);
  return success;
};

const measureSpeed = async (network?: NetworkRecord) => {
  if (await mayMeasure()) navigate('SpeedTestIndex', { network, enterKey: 'TOOL' });
};

/** Whether a user is signed in. If not, opens the login. */
const requireLogin = () => {
  if (store.getState().app.nimboAuth) return true;
  trackEvent(eventRecords.evClickLogin, { source: '服务' });
  void loginAuth(undefined, 'HomeLogin');
  return false;
};

/** Returns why the tab has no home yet: it is still being read, the cloud doesn't reach it, or there is none. */
const whyNoHome = () => {
  const home = currentOf(readHomes());
  if (home && !isInCloud(home)) return I18n.t('home.notReached', { name: home.networkName });
  const isLooking = home || queryClient.isFetching({ queryKey: homesKey() });
  return I18n.t(isLooking ? 'common.loading' : 'baseScene.noHome');
};

const SCAN_TIMEOUT_MS = 30000;

/**
 * Lets the phone scan for Wi-Fis nearby. Returns them as JSON text. Throws if it hears none within `SCAN_TIMEOUT_MS`.
 */
const scanForWifis = async () => {
  if (!(await mayUseWifi())) throw new Canceled();
  return new Promise<string>((resolve, reject) => {
    const end = (scanResult?: string) => {
      clearTimeout(timer);
      listener.remove();
      if (scanResult && parseScan(scanResult)) resolve(scanResult);
      else reject(new Error(I18n.t('homeService.scanFailed')));
    };
    const timer = setTimeout(end, SCAN_TIMEOUT_MS);
    const listener = speedTestAddListener('interfereTest', 'speed', ({ scanResult }) => end(scanResult));
    interfereTest();
  });
};

/** Opens the diagnosis of the network once the user has agreed to it. If the network can't do that, tells him so. */
const askToDiagnose = (network: NetworkRecord) => {
  const t = I18n.t;
  if (!hasSkill(network.skills, skillNames.diagnoise)) {
    return tell('common.notice', t('toolBox.networkCannotUseThisFeature'));
  }
  // The types of gateways and of home routers.
  const gateway = network.gwLayerDevices?.find(({ productType }) => /VUX|ZOQ|WIM/.test(productType));
  const openDiagnosis = () =>
    navigate('NetDiagnosis', {
      network,
      type: gateway ? topologyState().topoType : 'ap',
      sn: gateway?.serialNumber ?? '',
      isVuOffline: !!gateway && gateway.onlineStatus !== 'ON',
      showLeftButton: true,
      PanRes: true,
    });
  ask({
    title: t('homeService.diagnose'),
    message: t('NetInfoDetail.diagnosisNotice'),
    buttons: [
      { text: t('common.cancel'), style: 'cancel' },
      { text: t('common.confirm'), onPress: openDiagnosis },
    ],
  });
};

/** iPhones don't tell applications which Wi-Fis are nearby. */
const isOffered = ({ key }: { key: string }) => key !== 'interference' || platformName !== 'ios';

/**
 * Returns the tools of the tab: a speed test, a scan for disturbing Wi-Fis, a diagnosis and a roaming test. All but the
 * speed test need a login; the diagnosis and the roaming test also need a home.
 */
export const useServiceTools = (network?: NetworkRecord): HomeTool[] => {
  const t = I18n.t;
  const interference = useWrite(scanForWifis, [], (scanResult) =>
    navigate('HomeNetChannelInterfere', { scanResult, network }),
  );
  /** Returns a handler that opens a tool for the home, or tells the user why there is none. */
  const withHome = (openTool: (home: NetworkRecord) => void) => () => {
    if (!requireLogin()) return;
    if (network?.totalCount === 0) return void requireOnlineRouter(network);
    if (network) return openTool(network);
    toast.showCenterTips(whyNoHome());
  };
  const tools = [
    { key: 'speedtest', icon: 'speedometer', onPress: () => void measureSpeed(network) },
    {
      key: 'interference',
      icon: 'access-point',
      isBusy: interference.isBusy,
      onPress: () => requireLogin() && interference.run(),
    },
    { key: 'diagnose', icon: 'stethoscope', onPress: withHome(askToDiagnose) },
    {
      key: 'roaming',
      icon: 'walk',
      onPress: withHome((home) => {
        const { topoType, topoInfo } = topologyState();
        navigate('NetRoamingIndex', { network: home, topoType, topoInfo });
      }),
    },
  ] as const satisfies Omit<HomeTool, 'name'>[];
  return tools.filter(isOffered).map((tool) => ({
    ...tool,
    name: t(`homeService.${tool.key}`),
    onPress: () => {
      trackEvent(eventRecords.evClickServiceTool, { type: tool.key });
      tool.onPress();
    },
  }));
};
