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
import { routerThere } from '../shared/routerThere';
import { parseScan } from './scan';

const pageState = () => (store.getState().tamvelo.homeCurNetReState ?? {}) as { topoType?: string; topoInfo?: unknown };

/** A speed test reads the name of the Wi-Fi, which needs the permission for the location. */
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

const whyNoHome = () => {
  const home = currentOf(readHomes());
  if (home && !isInCloud(home)) return I18n.t('home.notReached', { name: home.networkName });
  const isLooking = home || queryClient.isFetching({ queryKey: homesKey() });
  return I18n.t(isLooking ? 'common.loading' : 'baseScene.noHome');
};

const SCAN_TIMEOUT_MS = 30000;

const scan = async () => {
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

const diagnose = (network: NetworkRecord) => {
  const t = I18n.t;
  if (!hasSkill(network.skills, skillNames.diagnoise)) {
    return tell('common.notice', t('toolBox.networkCannotUseThisFeature'));
  }
  const gateway = network.gwLayerDevices?.find(({ productType }) => /VUX|ZOQ|WIM/.test(productType));
  const start = () =>
    navigate('NetDiagnosis', {
      network,
      type: gateway ? pageState().topoType : 'ap',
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
      { text: t('common.confirm'), onPress: start },
    ],
  });
};

/** iPhones don't tell applications which Wi-Fis are nearby. */
const isOffered = ({ key }: { key: string }) => key !== 'interference' || platformName !== 'ios';

/** All but the speed test need a login; the diagnosis and the roaming test also need a home. */
export const useServiceTools = (network?: NetworkRecord): HomeTool[] => {
  const t = I18n.t;
  const interference = useWrite(scan, [], (scanResult) => navigate('HomeNetChannelInterfere', { scanResult, network }));
  const atHome = (work: (home: NetworkRecord) => void) => () => {
    if (!requireLogin()) return;
    if (network?.totalCount === 0) return void routerThere(network);
    if (network) return work(network);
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
    { key: 'diagnose', icon: 'stethoscope', onPress: atHome(diagnose) },
    {
      key: 'roaming',
      icon: 'walk',
      onPress: atHome((home) => {
        const { topoType, topoInfo } = pageState();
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
