import { Notice } from '#/components/screen/Notice';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { I18n } from '#/core/text/I18n';
import { openLines } from '#/features/netSettings';
import { hasSkill } from '#/model/skills/skillNames';
import { useNetworkState } from '../networkPage/networkState';
import type { DetailWidgetProps } from './DetailWidgetProps';
import { useUplink } from './useUplink';

/** Says what keeps the whole network from working now, with a button that helps. */
export function NetInfoWarn({ network, fromNimbo }: DetailWidgetProps) {
  const { isRestarting } = useNetworkState(network, fromNimbo);
  const { isCut, cloudFault } = useUplink({ network, fromNimbo });
  if (isRestarting) return <Notice tone="primary" icon="restart" text={I18n.t('NetInfoDetail.restarting')} />;
  const signIn = cloudFault && recoveryAction(cloudFault);
  const mayMendLine = isCut && hasSkill(network.skills, 'wanControl');
  const mend = mayMendLine
    ? { action: I18n.t('NetInfoDetail.checkLine'), onAction: () => openLines(network, fromNimbo) }
    : signIn;
  const isForLogin = !mayMendLine && signIn?.onAction;
  const missing = signIn && I18n.t(isForLogin ? 'NetInfoDetail.signInForMore' : 'NetInfoDetail.needsInternet');
  const uplink = [isCut && I18n.t('NetInfoDetail.noInternet'), missing].filter(Boolean).join('\n');
  return uplink ? <Notice tone={isCut ? 'warning' : 'primary'} text={uplink} {...mend} /> : null;
}
