import { useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet, View } from 'react-native';
import { pageColumn } from '#/components/pageWidth';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { Tabs } from '#/components/screen/Tabs';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { transformStaInfo } from '#/core/helpers/staInfo';
import { lazyScreen } from '#/core/lazyScreen';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { isWireless } from '#/features/clients';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { openWifiOf } from '../../shared/openWifi';
import { clientTabs } from '../clients/clientTabs';
import { HomeClients } from '../clients/HomeClients';
import { useHomeClients } from '../clients/useHomeClients';
import { HomeTopologyCard } from '../topology/HomeTopology';
import { HomeTrouble } from './HomeTrouble';
import { OpenWifi } from './OpenWifi';
import { RepeaterAway } from './RepeaterAway';

const OffHours = lazyScreen(() => import('./OffHours'));

type Props = { home: NetworkRecord; error: unknown; isPulled: boolean; onRefresh: () => void };

const isOnWifi = (client: AclStaInfo) => client.onlineStatus !== 'OFF' && isWireless(transformStaInfo(client, true));

/** The home's routers and clients. The clients' tabs stay in sight while the list scrolls. */
export default function HomeOverview({ home, error, isPulled, onRefresh }: Props) {
  const clients = useHomeClients(home);
  const [chosen, setChosen] = useState('here');
  const choose = (value: string) => {
    trackEvent(eventRecords.evClickCheckTerminal, { type: value });
    setChosen(value);
  };
  const tabs = clientTabs(home);
  const [first] = tabs;
  const tab = tabs.find(({ value }) => value === chosen) ?? first;
  const { staList, isEarly, isUnmarked } = clients.isAway ? {} : (clients.query.data ?? {});
  const openWifi = error ? undefined : openWifiOf(home);
  if (!tab) return null;
  return (
    <ScrollView
      stickyHeaderIndices={[1]}
      contentContainerStyle={[styles.content, pageColumn()]}
      refreshControl={<RefreshControl refreshing={isPulled} onRefresh={onRefresh} />}
    >
      <View style={styles.above}>
        {error ? <StaleNotice error={error} onRetry={onRefresh} /> : <HomeTrouble home={home} onRetry={onRefresh} />}
        <RepeaterAway />
        {openWifi ? <OpenWifi home={home} name={openWifi} /> : null}
        {staList && !staList.some(isOnWifi) ? <OffHours home={home} /> : null}
        <HomeTopologyCard
          network={home}
          fromNimbo
          userList={staList?.filter(({ onlineStatus }) => onlineStatus !== 'OFF')}
        />
      </View>
      <View style={styles.tabs}>
        <Tabs
          value={tab.value}
          onChange={choose}
          tabs={tabs.map(({ value, label, holds }) => ({
            value,
            label,
            count: value === 'guarded' && (isEarly || isUnmarked) ? undefined : staList?.filter(holds).length,
          }))}
        />
      </View>
      <View style={styles.clients}>
        <HomeClients home={home} tab={tab} clients={clients} isStaleShown={!!error} />
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingBottom: space.l },
  above: { gap: space.m, padding: space.l, paddingBottom: 0 },
  tabs: { paddingHorizontal: space.l, paddingVertical: space.xs, backgroundColor: Colors.bg1 },
  clients: { paddingHorizontal: space.l, paddingTop: space.xs },
});
