import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { isCurWifi } from '#/model/clients/staFacts';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { homeGroupsOf } from '../../shared/homeGroups';

export type ClientTab = {
  value: 'here' | 'guarded' | 'smart';
  label: string;
  /** Whether the tab lists the client. */
  holds: (client: AclStaInfo) => boolean;
  /** Shown if it lists none. */
  empty: string;
  emptyText?: string;
};

const isHere = ({ onlineStatus }: AclStaInfo) => onlineStatus !== 'OFF';

/**
 * Returns the tabs of the first page: clients that are online, clients with limits for children and, if the Wi-Fi for
 * smart devices is on, the clients on it.
 */
export const clientTabsOf = (network: NetworkRecord): ClientTab[] => {
  const t = I18n.t;
  const smartSsid = homeGroupsOf(network, network.ssidList ?? []).find(
    ({ type, isOpen }) => type === 'smart' && isOpen,
  );
  const tabs: ClientTab[] = [
    { value: 'here', label: t('home.here'), holds: isHere, empty: t('home.nobodyHere'), emptyText: t('home.joinWifi') },
    {
      value: 'guarded',
      label: t('home.guardedTab'),
      holds: ({ isConfigAcl }) => !!isConfigAcl,
      empty: t('home.nobodyGuarded'),
      emptyText: t('home.nobodyGuardedText'),
    },
  ];
  if (smartSsid) {
    tabs.push({
      value: 'smart',
      label: t('terminal.smartTerminal'),
      holds: (client) => isHere(client) && isCurWifi(client, smartSsid),
      empty: t('home.nothingSmart'),
      emptyText: t('home.nothingSmartText', { name: smartSsid.ssidList[0]?.ssidName }),
    });
  }
  return tabs;
};
