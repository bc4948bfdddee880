import { navigate, type ScreenProps } from '#/core/navigation';
import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { collectPTechData } from '#/core/telemetry/perf';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { DiscoveryPage } from '#/features/createNet';
import { getFindDevErrorAdvice } from '#/model/create/getFindDevErrorAdvice';
import { platformName } from '#/platform/phone';
import { getConnection } from '#/platform/reachability';
import { explainHiddenSwitch } from './explainHiddenSwitch';

const record = (eventName: string, msg = '') => collectPTechData({ uuid: getCreateNetUuid(), eventName, code: 0, msg });

/** The question of `FaqDevice` about devices that are connected, but not listed. */
const MISSING_DEVICES_QUESTION = 1;

const refusals: Record<string, string> = {
  kestroPasswordError: 'WEB_PWD_ERROR',
  routeDevicePasswordError: 'WEB_PWEB_KOV_PWD_ERRORWD_ERROR',
};

const recordFailure = async (error: string) => {
  const refusal = refusals[error];
  if (refusal) return record(refusal, '设备密码错误');
  const isMetered =
    platformName === 'android' &&
    (await getConnection().then(
      ({ isConnectionExpensive }) => isConnectionExpensive,
      () => false,
    ));
  const { advice1 = '', advice2 = '' } = getFindDevErrorAdvice(isMetered, error, platformName);
  record('NET_DISCOVERY_FAIL', advice1 + advice2);
};

/**
 * Searches for new devices behind the Wi-Fi that the phone has joined, or around the main device of a network
 * elsewhere, and leads on to their configuration.
 */
export default function FindNetTopo({ route }: ScreenProps<'FindNetTopo' | 'FindNetTopoTunnel'>) {
  const t = I18n.t;
  const mainDeviceUrl = 'mainDeviceIp' in route.params ? route.params.mainDeviceIp : undefined;
  const help = () => {
    record('DISCOVERY_HELP_CLICK');
    navigate('FaqDevice', { index: MISSING_DEVICES_QUESTION, onRefreshFunc: route.params.onRefreshFunc });
  };
  return (
    <DiscoveryPage
      route={route}
      title={t('createNet2.discoverDevice')}
      mainDeviceUrl={mainDeviceUrl}
      help={{ label: t('createNet2.loseDevice'), onPress: help }}
      onFound={(network, isNewNetwork) => {
        if (!mainDeviceUrl) trackEvent(eventRecords.evFindTopoInfo, { isNewNetwork }, { network });
      }}
      onFailed={(error) => void recordFailure(error)}
      onRetryWithPassword={() => record('WEB_INPUT_PWD_RETRY', '输入密码重新发现')}
      onHiddenSwitch={(foundNetwork) =>
        void explainHiddenSwitch(foundNetwork, mainDeviceUrl ? undefined : route.params.SSID)
      }
      onBegin={(devices) =>
        mainDeviceUrl ? navigate('CreateNetTunnel', { ...devices, mainDeviceUrl }) : navigate('CreateNet', devices)
      }
    />
  );
}
