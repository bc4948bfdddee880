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
import { guardObstacle, hasGuardService } from '../../guard/guarded';
import { guardKey, showGuarded, showName } from '../../guard/useGuarded';
import { isLookOnly } from '../../shared/LookOnly';

type Where = NetworkTarget & {
  /** "staInfo": the client's own page. */
  source?: string;
};

/** Opens a client's guard. If it has none, starts one once the user agrees. */
export const useGuardEntry = ({ network, fromNimbo, source }: Where) => {
  const t = I18n.t;
  const open = (staInfo: AclStaInfo) => navigate('Guard', { network, fromNimbo, staInfo, source });
  const start = useWrite(
    async (free: AclStaInfo) => {
      const client = await startGuard(network, free);
      showGuarded(network, client);
      return client;
    },
    guardKey(network),
    open,
  );
  const onRenamed = ({ mac }: AclStaInfo, alias: string) => showName(network, mac, alias);
  const rules = useOpenRules({ network, fromNimbo, from: 'home', onRenamed });
  const enter = (client: AclStaInfo) => {
    const obstacle = guardObstacle(network);
    if (obstacle) return tell('common.notice', obstacle);
    if (!hasGuardService(network)) return rules.choose(client, false);
    const { isConfigAcl, guardInfo } = client;
    if (isConfigAcl && !guardInfo?.isFalseGuard) return open(client);
    if (isLookOnly(network)) return tell('common.notice', t('projectV2.onlyReadSharedProject'));
    if (isConfigAcl) return start.run(client);
    ask({
      title: t('homeDeviceInfo.guardTitle', { name: clientName(client, fromNimbo) }),
      message: t('guardKid.openText'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('homeDeviceInfo.guardStart'), onPress: () => start.run(client) },
      ],
    });
  };
  return { enter, isBusy: start.isBusy || rules.isBusy };
};
