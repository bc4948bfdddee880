import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';
import { upgradeNetwork } from '../toolbox/networkActions';
import type { Toolbox } from '../toolbox/Toolbox';
import type { SceneObstacle } from './readScene';

const openMap = ({ nimboGroupId }: NetworkRecord) =>
  navigate('OvraViewCommon', {
    title: I18n.t('pageSceneConfig.realTopo'),
    url: withFields(`${getS2b2cUrl()}/#/topo`, { accessKey: getSession().key, groupId: nimboGroupId, excludeap: true }),
  });

type Advice = { text: string; action?: string; onAction?: () => void };

/**
 * Returns in words why the user can't change what is set up for the network's kind of place, and a button with what
 * would help.
 */
export const adviceFor = (toolbox: Toolbox, obstacle: SceneObstacle): Advice => {
  const t = I18n.t;
  const { code, msg, devices: devCount, awaitsFirmware } = obstacle;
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
      if (awaitsFirmware) return { text: t('NetSceneSmart.noFirmwareYet') };
      return {
        text: t('NetInfoDetail.hasUnsupportDev', { devCount }),
        action: t('NetInfoDetail.updateNow'),
        onAction: () => upgradeNetwork(toolbox),
      };
    default:
      return { text: msg };
  }
};
