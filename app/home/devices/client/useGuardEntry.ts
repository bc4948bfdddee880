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
 * Returns `enter`, which opens the limits for a child's device. If the client has none yet, starts them first, once the user
 * agrees. If the home's router can't limit clients now, tells him why.
 */
export const useGuardEntry = ({ network, fromNimbo, source }: GuardEntryTarget) => {
  const t = I18n.t;
  const open = (staInfo: AclStaInfo) => navigate('Guard', { network, fromNimbo, staInfo, source });
  const startLimits = useWrite(
    async (unguardedClient: AclStaInfo) => {
      const client = await startGuard(network, unguardedClient);
      showGuarded(network, client);
      return client;
    },
    guardKey(network),
    open,
  );
  const onRenamed = ({ mac }: AclStaInfo, alias: string) => showName(network, mac, alias);
  const rules = useOpenRules({ network, fromNimbo, from: 'home', onRenamed });
  /** Opens the limits of a client, starts them after a question, or tells the user why that is impossible. */
  const enter = (client: AclStaInfo) => {
    const obstacle = guardObstacleOf(network);
    if (obstacle) return tell('common.notice', obstacle);
    if (!hasGuardService(network)) return rules.choose(client, false);
    const { isConfigAcl, guardInfo } = client;
    // `isFalseGuard`: the client has weekly offline times, but no other limits yet.
    if (isConfigAcl && !guardInfo?.isFalseGuard) return open(client);
    if (isLookOnly(network)) return tell('common.notice', t('projectV2.onlyReadSharedProject'));
    if (isConfigAcl) return startLimits.run(client);
    ask({
      title: t('homeDeviceInfo.guardTitle', { name: clientName(client, fromNimbo) }),
      message: t('guardKid.openText'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('homeDeviceInfo.guardStart'), onPress: () => startLimits.run(client) },
      ],
    });
  };
  return { enter, isBusy: startLimits.isBusy || rules.isBusy };
};
