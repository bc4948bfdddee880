import { LateNotice } from '#/components/screen/LateNotice';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { I18n } from '#/core/text/I18n';
import { openLines } from '#/features/netSettings';
import { hasSkill } from '#/model/skills/skillNames';
import { useNetworkState } from '../networkPage/networkState';
import type { DetailWidgetProps } from './DetailWidgetProps';
import { useUplink } from './useUplink';

/**
 * Says what affects the whole network now, with a button that helps: its devices restart, it has no Internet, or the
 * phone doesn't reach the cloud, perhaps because the user isn't signed in. Otherwise shows nothing.
 */
export function NetInfoWarn({ network, fromNimbo }: DetailWidgetProps) {
  const { isRestarting } = useNetworkState(network, fromNimbo);
  const { isCut, cloudFault } = useUplink({ network, fromNimbo });
  if (isRestarting) return <LateNotice tone="primary" icon="restart" text={I18n.t('NetInfoDetail.restarting')} />;
  if (!isCut && !cloudFault) return null;

  const recovery = cloudFault && recoveryAction(cloudFault);
  const canCheckLine = isCut && hasSkill(network.skills, 'wanControl');
  const button = canCheckLine
    ? { action: I18n.t('NetInfoDetail.checkLine'), onAction: () => openLines(network, fromNimbo) }
    : recovery;
  const offersLogin = !canCheckLine && recovery?.onAction;
  const cloudText = I18n.t(offersLogin ? 'NetInfoDetail.signInForMore' : 'NetInfoDetail.needsInternet');
  const text = [isCut && I18n.t('NetInfoDetail.noInternet'), recovery && cloudText].filter(Boolean).join('\n');
  return <LateNotice tone={isCut ? 'warning' : 'primary'} text={text} {...button} />;
}
