import type { ComponentProps } from 'react';
import { Empty } from '#/components/screen/Empty';
import { IconTile } from '#/components/screen/IconTile';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';
import { upgradeNetwork } from '../toolbox/networkActions';
import type { Toolbox } from '../toolbox/Toolbox';
import type { SceneState } from './readScene';

type Props = { toolbox: Toolbox; reason: NonNullable<Extract<SceneState, { reason: object }>['reason']> };

const openMap = ({ nimboGroupId }: NetworkRecord) =>
  navigate('OvraViewCommon', {
    title: I18n.t('pageSceneConfig.realTopo'),
    url: withFields(`${getS2b2cUrl()}/#/topo`, { accessKey: getSession().key, groupId: nimboGroupId, excludeap: true }),
  });

const adviceFor = ({ toolbox, reason }: Props): Pick<ComponentProps<typeof Empty>, 'text' | 'action' | 'onAction'> => {
  const t = I18n.t;
  const { code, msg, devices: devCount } = reason;
  const { network, fromNimbo } = toolbox;
  switch (code) {
    case sceneObstacles.offline:
      return {
        text: t(fromNimbo ? 'NetInfoDetail.hasDevOffline' : 'NetInfoDetail.hasDevOffline1'),
        action: t('devDetail.why'),
        onAction: () =>
          navigate('NetOffDevInfo', {
            network,
            ...(fromNimbo ? { flag: 'FromNimbo', localOnly: false } : { localOnly: true }),
          }),
      };
    case sceneObstacles.noGateway:
      return { text: t('NetInfoDetail.hasNotGW') };
    case sceneObstacles.noScene:
      return { text: t('sceneConfig.cannotSupportScene') };
    case sceneObstacles.unknownDevice:
      return {
        text: t('NetInfoDetail.hasUnknownDev'),
        action: t('pageSceneConfig.viewTopo'),
        onAction: () => openMap(network),
      };
    case sceneObstacles.oldFirmware:
      return {
        text: t('NetInfoDetail.hasUnsupportDev', { devCount }),
        action: t('NetInfoDetail.updateNow'),
        onAction: () => upgradeNetwork(toolbox),
      };
    default:
      return { text: msg };
  }
};

/** Why the scene can't be changed, and what would help. */
export function WhyNot(props: Props) {
  const isOld = props.reason.code === sceneObstacles.oldFirmware;
  return (
    <Empty
      picture={<IconTile name={isOld ? 'update' : 'sitemap'} tone={isOld ? 'primary' : 'neutral'} size={56} round />}
      title={I18n.t('NetInfoDetail.sceneNotNow')}
      {...adviceFor(props)}
    />
  );
}
