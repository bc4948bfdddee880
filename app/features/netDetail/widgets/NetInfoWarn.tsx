import { Notice } from '#/components/screen/Notice';
import { wayOn } from '#/components/screen/wayOn';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { openLines } from '#/features/netSettings';
import { useInstalling } from '#/features/upgrade';
import { hasSkill } from '#/model/skills/skillNames';
import { layerNameOf, layerOf } from '#/model/topology/layers';
import { useNetworkState } from '../page/networkState';
import type { DetailWidgetProps } from './DetailWidgetProps';
import { useUplink } from './useUplink';

/** What is wrong with the network now, and the way to the reason. */
export function NetInfoWarn({ network, fromNimbo }: DetailWidgetProps) {
  const { counts, isRestarting } = useNetworkState(network, fromNimbo);
  const { isCut, cloudFault } = useUplink({ network, fromNimbo });
  const installing = useInstalling(network, fromNimbo && !!counts?.offlineCount);
  if (isRestarting) return <Notice tone="primary" icon="restart" text={I18n.t('NetInfoDetail.restarting')} />;
  const pointsMissing = installing?.missing?.filter(({ devMode }) => layerNameOf(devMode) === 'apLayer');
  const lost = pointsMissing?.length ?? layerOf(network.layers, 'apLayer').offlineCount;
  const way = fromNimbo ? ({ flag: 'FromNimbo', localOnly: false } as const) : { localOnly: true };
  const signIn = cloudFault && wayOn(cloudFault);
  const mayMendLine = isCut && hasSkill(network.skills, 'wanControl');
  const mend = mayMendLine
    ? { action: I18n.t('toolkit.wanSet'), onAction: () => openLines(network, fromNimbo) }
    : signIn;
  const isForLogin = !mayMendLine && signIn?.onAction;
  const missing = signIn && I18n.t(isForLogin ? 'NetInfoDetail.signInForMore' : 'NetInfoDetail.needsInternet');
  const uplink = [isCut && I18n.t('NetInfoDetail.noInternet'), missing].filter(Boolean).join('\n');
  return (
    <>
      {uplink ? <Notice tone={isCut ? 'warning' : 'primary'} text={uplink} {...mend} /> : null}
      {pointsMissing ? <Notice tone="primary" icon="progress-clock" text={I18n.t('deviceUpdate.upgrading')} /> : null}
      {counts && installing && lost ? (
        <Notice
          text={I18n.t('devDetail.pointsOffline', { count: lost })}
          action={I18n.t('devDetail.why')}
          onAction={() => navigate('NetOffDevInfo', { network, ...way })}
        />
      ) : null}
    </>
  );
}
