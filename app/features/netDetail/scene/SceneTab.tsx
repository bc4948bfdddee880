import { useEffect, useState } from 'react';
import { TwoDevices } from '#/components/network/MixPictures';
import { ActivityIndicatorText } from '#/components/screen/ActivityIndicatorText';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Constant } from '#/core/constants/Constant';
import { appEvents } from '#/core/events';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { isMixSceneKumaVanlo } from '#/model/catalog/deviceKinds';
import { allSceneList } from '#/model/scene/sceneTables';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Toolbox } from '../toolbox/Toolbox';
import { openSceneSettings } from './openSceneSettings';
import { readScene } from './readScene';
import { SceneSummary } from './SceneSummary';
import { WhyNot } from './WhyNot';

/** Returns the name of the network's scene, or '' without one. */
const sceneNameOf = ({ networkScene }: NetworkRecord): string =>
  allSceneList.find(({ key }) => key === networkScene)?.name ?? '';

/** Returns the name of the network's scene. Draws again when the cloud has given the record another one. */
export const useSceneName = (network: NetworkRecord): string => {
  const [, redraw] = useState({});
  const { lnid } = network;
  useEffect(
    () => appEvents.addListener<string>('networkScene', (changedLnid) => changedLnid === lnid && redraw({})).remove,
    [lnid],
  );
  return sceneNameOf(network);
};

/**
 * Shows what is set up for the network's kind of place (a hotel, an office), with a button to change it. If something
 * prevents changes, says what. If that is a gateway for which there is no newer firmware yet, shows what is set up, but
 * without the button.
 */
function SceneSettings({ toolbox }: { toolbox: Toolbox }) {
  const t = I18n.t;
  const { network } = toolbox;
  const query = useRead(['sceneConfig', network.lnid], () => readScene(network));
  return (
    <Reading
      query={query}
      loading={
        <Card>
          <ActivityIndicatorText text={t('NetInfoDetail.configGetting')} marginTop={0} />
        </Card>
      }
      failure={t('NetInfoDetail.configGettingFail')}
    >
      {(state) =>
        state.config ? (
          <SceneSummary
            config={state.config}
            onChange={
              state.mayChange && mayWrite(network) !== false
                ? () => openSceneSettings(network, state.config.scene)
                : undefined
            }
          />
        ) : (
          <WhyNot toolbox={toolbox} reason={state.reason} />
        )
      }
    </Reading>
  );
}

/** How the network is set up as a scene, and the way to change it. */
export function SceneTab({ toolbox }: { toolbox: Toolbox }) {
  const { network } = toolbox;
  const title = I18n.t('NetInfoDetail.sceneNotNow');
  if (Constant.isIntlVersion() && isMixSceneKumaVanlo(network)) {
    const scene = sceneNameOf(network) || I18n.t('sceneConfig.commonShort');
    const text = I18n.t('mixScene.sceneConfigTip', { scene });
    return <Empty picture={<TwoDevices />} title={title} text={text} />;
  }
  if (!network.nimboGroupId) return <Empty title={title} text={I18n.t('NetInfoDetail.cloudManageNotice2')} />;
  return <SceneSettings toolbox={toolbox} />;
}
