import { navigate, type ScreenProps } from '#/core/navigation';
import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { collectPTechData } from '#/core/telemetry/perf';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { DiscoveryPage } from '#/features/createNet';

/** Finds the new devices behind the Wi-Fi that the phone has joined, or around the main device of a site elsewhere. */
export default function FindNetTopo({ route }: ScreenProps<'FindNetTopo' | 'FindNetTopoTunnel'>) {
  const t = I18n.t;
  const mainDeviceUrl = 'mainDeviceIp' in route.params ? route.params.mainDeviceIp : undefined;
  const help = () => {
    collectPTechData({ uuid: getCreateNetUuid(), eventName: 'DISCOVERY_HELP_CLICK', code: 0, msg: '' });
    navigate('FaqDevice', { index: 1, onRefreshFunc: route.params.onRefreshFunc });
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
      onBegin={(devices) =>
        mainDeviceUrl ? navigate('CreateNetTunnel', { ...devices, mainDeviceUrl }) : navigate('CreateNet', devices)
      }
    />
  );
}
