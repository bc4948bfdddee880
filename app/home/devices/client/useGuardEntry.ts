import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { sameMac } from '#/core/helpers/mac';
import { clientName } from '#/core/helpers/staInfo';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { useOpenRules } from '#/features/clients';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { startGuard } from '../../guard/changeGuard';
import { guardObstacle, hasGuardService, withClient } from '../../guard/guarded';
import { guardKey } from '../../guard/useGuarded';
import { type ApplyStatusUpdate, updateScenePage } from '../../shared/links';

type Where = {
  network: NetworkRecord;
  fromNimbo: boolean;
  staList: AclStaInfo[];
  onGuard: (message: ApplyStatusUpdate) => void;
  /** "staInfo": the client's own page. */
  source?: string;
};

/** Leads to what a child may do with a client. One that isn't guarded yet is, once the user agrees. */
export const useGuardEntry = ({ network, fromNimbo, staList, onGuard, source }: Where) => {
  const t = I18n.t;
  const open = (clients: AclStaInfo[], staInfo: AclStaInfo) =>
    navigate('Guard', {
      ...{ network, fromNimbo, staInfo, source },
      staList: clients,
      sceneLoadData: onGuard,
      isOldVersion: false,
    });
  const start = useWrite(
    async (free: AclStaInfo) => {
      const client = await startGuard(network, free);
      updateScenePage();
      const clients = withClient(staList, client);
      onGuard({ name: 'online_guard', staList: clients, isRefresh: true });
      return { clients, client };
    },
    guardKey(network),
    ({ clients, client }) => open(clients, client),
  );
  const onRenamed = ({ mac }: AclStaInfo, alias: string) => {
    const clients = staList.map((one) => (sameMac(one.mac, mac) ? { ...one, alias } : one));
    onGuard({ name: 'online_guard', staList: clients, isRefresh: true });
  };
  const rules = useOpenRules({ network, fromNimbo, from: 'home', onRenamed });
  const enter = (client: AclStaInfo) => {
    const obstacle = guardObstacle(network);
    if (obstacle) return tell('common.notice', obstacle);
    if (!hasGuardService(network)) return rules.choose(client, false);
    if (client.guardInfo?.isFalseGuard) return start.run(client);
    if (client.isConfigAcl) return open(staList, client);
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
