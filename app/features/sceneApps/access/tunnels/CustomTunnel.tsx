import { Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { tell } from '#/components/overlay/tell';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Card } from '#/components/screen/Card';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { type } from '#/components/theme';
import { Constant } from '#/core/constants/Constant';
import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { chosenProgram, programsOf } from '#/features/netDetail';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { filmAddress } from '#/services/cloud/publishedContent';
import { useProgram } from '../../useProgram';
import { film } from './helpFilm';
import { TargetCard } from './TargetCard';
import { MAX_TARGETS, readTargets, targetsKey } from './targets';

const openFilm = (network: NetworkRecord) => {
  const { name = '' } = chosenProgram(programsOf(store.getState().internet.smartSceneArray)) ?? {};
  trackEvent(eventRecords.evClickVedioGuide, { name, configStep: I18n.t('common.configed') }, { network });
  navigate('SmartSceneVideo', { network, lookType: '视频指南', scheme: name, source: { uri: filmAddress(film) } });
};

/**
 * Lists the devices in the network, such as recorders, that the user can reach from anywhere. He can add more, up to a
 * limit.
 */
export default function CustomTunnel({ network }: SceneCardProps) {
  const t = I18n.t;
  const query = useProgram(network, targetsKey(network), {
    read: () => readTargets(network),
    isInUse: (targets) => targets.length > 0,
  });
  const add = (count: number) => {
    if (count < MAX_TARGETS) return navigate('CustomTunnelManager', { network, fromNimbo: true });
    tell('common.notice', t('sceneConfig.devSupportNum'), [{ text: t('common.gotit') }]);
  };
  const hasFilm = !Constant.isIntlVersion();
  return (
    <Reading query={query} loading={<Skeleton kind="block" />} failure={t('smartScene.notRead')}>
      {(targets) => (
        <>
          <Card
            title={t('smartScene.remoteDevice')}
            more={hasFilm ? t('smartScene.videoGuide') : undefined}
            onMore={hasFilm ? () => openFilm(network) : undefined}
          >
            <Text style={type.text}>{t('smartScene.remoteDeviceText')}</Text>
            {mayWrite(network) === false ? null : (
              <Button onPress={() => add(targets.length)}>{t('smartScene.addedDevice')}</Button>
            )}
          </Card>
          {targets.map((target) => (
            <TargetCard key={target.id} network={network} target={target} />
          ))}
        </>
      )}
    </Reading>
  );
}
