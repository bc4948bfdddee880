import { StyleSheet, View } from 'react-native';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { space } from '#/components/theme';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { logoFactory } from '#/features/clients';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useGuardEntry } from '../../devices/client/useGuardEntry';
import type { ClientTab } from './clientTabsOf';
import { HomeClientRow } from './HomeClientRow';
import type { useHomeClients } from './useHomeClients';

type Props = {
  home: NetworkRecord;
  tab: ClientTab;
  clients: ReturnType<typeof useHomeClients>;
  /** The page already says that its data is old. */
  isStaleShown?: boolean;
};

/** Lists the clients of a tab, or says why it has none. A tap opens a client's page. */
export function HomeClients({ home, tab, clients, isStaleShown }: Props) {
  const { query, staList, isAway } = clients;
  const { isPreliminary, isUnmarked } = query.data ?? {};
  const open = (item: AclStaInfo) => {
    trackEvent(eventRecords.evClickLookStaDetail);
    navigate('HomeStaInfo', {
      item,
      network: home,
      fromNimbo: true,
      index: item.mac,
      logoManufacture: logoFactory[item.manufacture || item.manufactureEn || ''],
    });
  };
  const guardEntry = useGuardEntry({ network: home, fromNimbo: true });
  const placeholder = <Skeleton rows={4} />;
  return (
    <Reading
      query={isStaleShown && query.data ? { ...query, error: null } : query}
      loading={placeholder}
      failure={I18n.t('home.clientsNotRead')}
    >
      {() => {
        // It couldn't be read which clients have limits for children.
        if (isUnmarked && tab.value === 'guarded')
          return <Failure title={I18n.t('guardKid.notRead')} onRetry={query.refetch} />;
        const shownClients = staList.filter(tab.holds);
        if (!shownClients.length && isPreliminary) return placeholder;
        if (!shownClients.length && isAway) return <Empty icon="wifi-off" title={I18n.t('home.nobodyToAsk')} />;
        if (!shownClients.length) return <Empty icon="terminal" title={tab.empty} text={tab.emptyText} />;
        return (
          <View style={styles.list}>
            {shownClients.map((client) => (
              <HomeClientRow key={client.mac} client={client} onPress={open} onGuard={guardEntry.openLimits} />
            ))}
          </View>
        );
      }}
    </Reading>
  );
}

const styles = StyleSheet.create({ list: { gap: space.s } });
