import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { useWrite } from '#/core/changes/useWrite';
import { clientName } from '#/core/helpers/staInfo';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useOpenRules } from '#/features/clients';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { startGuard } from '../../guard/changeGuard';
import { guardObstacleOf, hasGuardService } from '../../guard/guarded';
import { guardKey, showGuarded, showName } from '../../guard/useGuarded';
import { isLookOnly } from '../../shared/LookOnly';

type GuardEntryTarget = NetworkTarget & {
  /** "staInfo": the client's own page. */
  source?: string;
};

/**
 * Returns `openLimits`, which opens the page with the limits for a client that a child uses, such as its offline times.
 * `isBusy`: limits are being started, or the page is being prepared.
 */
export const useGuardEntry = ({ network, fromNimbo, source }: GuardEntryTarget) => {
  const t = I18n.t;
  const openPage = (staInfo: AclStaInfo) => navigate('Guard', { network, fromNimbo, staInfo, source });
  const startLimits = useWrite(
    async (unguardedClient: AclStaInfo) => {
      const client = await startGuard(network, unguardedClient);
      showGuarded(network, client);
      return client;
    },
    guardKey(network),
    openPage,
  );
  const onRenamed = ({ mac }: AclStaInfo, alias: string) => showName(network, mac, alias);
  const offlineTimes = useOpenRules({ network, fromNimbo, from: 'home', onRenamed });

  const askToStartLimits = (client: AclStaInfo) =>
    ask({
      title: t('homeDeviceInfo.guardTitle', { name: clientName(client, fromNimbo) }),
      message: t('guardKid.openText'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('homeDeviceInfo.guardStart'), onPress: () => startLimits.run(client) },
      ],
    });

  /**
   * Opens the limits of a client. If it has none yet, starts them first, once the user agrees. If it only has weekly
   * offline times, starts the other limits without asking. Tells the user if the router can't limit clients now, or if
   * he may not start limits.
   */
  const openLimits = (client: AclStaInfo) => {
    const obstacle = guardObstacleOf(network);
    if (obstacle) return tell('common.notice', obstacle);
    // Older routers have no other limits than offline times.
    if (!hasGuardService(network)) return offlineTimes.choose(client, false);

    const hasLimits = client.isConfigAcl;
    const hasOnlyOfflineTimes = hasLimits && client.guardInfo?.isFalseGuard;
    if (hasLimits && !hasOnlyOfflineTimes) return openPage(client);
    if (isLookOnly(network)) return tell('common.notice', t('projectV2.onlyReadSharedProject'));
    if (hasOnlyOfflineTimes) startLimits.run(client);
    else askToStartLimits(client);
  };
  return { openLimits, isBusy: startLimits.isBusy || offlineTimes.isBusy };
};
