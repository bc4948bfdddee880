import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { useWrite } from '#/core/changes/useWrite';
import { clientName } from '#/core/helpers/staInfo';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ClientRow, useIsOwn } from '#/features/clients';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { isLookOnly, LookOnly } from '../shared/LookOnly';
import { startGuard } from './changeGuard';
import { guardObstacleOf } from './guarded';
import { guardKey, showGuarded, useGuarded } from './useGuarded';

const compareNames = (a: AclStaInfo, b: AclStaInfo) => clientName(a).localeCompare(clientName(b));

/**
 * Lists the clients that have no limits for children, by name. A tap starts the limits for a client, and opens the page
 * with them. If the router can't limit clients now, a notice says why.
 */
export default function GuardStaList({ route }: ScreenProps<'GuardStaList'>) {
  const t = I18n.t;
  const { network, fromNimbo = true } = route.params;
  useHeader({ title: t('guardKid.userList'), subtitle: network.networkName });
  const guardQuery = useGuarded(network);
  const isOwn = useIsOwn(network, guardQuery.data);
  const reason = guardObstacleOf(network);
  const startLimits = useWrite(
    async (client: AclStaInfo) => {
      const staInfo = await startGuard(network, client);
      showGuarded(network, staInfo);
      return staInfo;
    },
    guardKey(network),
    (staInfo) => navigate('Guard', { network, fromNimbo, staInfo }),
  );
  const clients = (guardQuery.data?.staList ?? []).filter(({ isConfigAcl }) => !isConfigAcl).sort(compareNames);
  return (
    <Screen {...guardQuery.pull}>
      <LookOnly network={network} />
      {reason ? <LateNotice text={reason} /> : null}
      {startLimits.isBusy ? <LateNotice tone="primary" text={t('guardKid.adding')} /> : null}
      <Reading
        query={guardQuery}
        failure={t('guardKid.notRead')}
        isEmpty={() => !clients.length}
        empty={<Empty icon="devices" title={t('guardKid.noDevice')} text={t('guardKid.noDeviceText')} />}
      >
        {() => (
          <Rows title={t('guardKid.whose')}>
            {clients.map((client) => (
              <ClientRow
                key={client.mac}
                client={client}
                fromNimbo={fromNimbo}
                badge={isOwn(client) ? <StatusBadge text={t('netInfo.local')} /> : undefined}
                disabled={startLimits.isBusy || !!reason || isLookOnly(network)}
                onPress={() => startLimits.run(client)}
              />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
