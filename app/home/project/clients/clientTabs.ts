import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { isCurWifi } from '#/model/clients/staFacts';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { homeGroupsOf } from '../../shared/homeGroups';

export type ClientTab = {
  value: 'here' | 'guarded' | 'smart';
  label: string;
  holds: (client: AclStaInfo) => boolean;
  empty: string;
  emptyText?: string;
};

const isHere = ({ onlineStatus }: AclStaInfo) => onlineStatus !== 'OFF';

/** The tabs for clients that are online, guarded, or on the smart home's Wi-Fi while that is on. */
export const clientTabs = (network: NetworkRecord): ClientTab[] => {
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
