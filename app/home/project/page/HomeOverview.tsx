/*
 * Lays out a home below its head as one scroll view with three children: notices with the router
 * map, the client tabs, and the client list. One client query feeds them all: it decides whether
 * the Wi-Fi schedule matters, gives the map its users and the tabs their counts, and is handed on
 * to the list. Only the chosen tab is state of this component; a pull or a retry goes to the
 * caller through `onRefresh`.
 */
import { useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet, View } from 'react-native';
import { pageColumn } from '#/components/pageWidth';
import { WithLateNotices } from '#/components/screen/LateNotice';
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
import { clientTabsOf } from '../clients/clientTabsOf';
import { HomeClients } from '../clients/HomeClients';
import { useHomeClients } from '../clients/useHomeClients';
import { HomeTopologyCard } from '../topology/HomeTopology';
import { HomeTrouble } from './HomeTrouble';
import { OpenWifi } from './OpenWifi';
import { RepeaterAway } from './RepeaterAway';

/**
 * Loaded apart from this page, since it is needed only when no listed client is on the Wi-Fi.
 */
const OffHours = lazyScreen(() => import('./OffHours'));

type Props = { home: NetworkRecord; error: unknown; isPulled: boolean; onRefresh: () => void };

/**
 * Only 'OFF' counts as offline, so a client without a status is taken as online, just as in the
 * map's filter below.
 */
const isOnWifi = (client: AclStaInfo) => client.onlineStatus !== 'OFF' && isWireless(transformStaInfo(client, true));

/**
 * Shows what is wrong with the home, a map of its routers, and its clients in tabs, which stay in sight while the list
 * scrolls. `error`: why the home's state could not be read.
 */
export default function HomeOverview({ home, error, isPulled, onRefresh }: Props) {
  const clients = useHomeClients(home);
  const [chosenTab, setChosenTab] = useState('here');
  const chooseTab = (value: string) => {
    trackEvent(eventRecords.evClickCheckTerminal, { type: value });
    setChosenTab(value);
  };
  const tabs = clientTabsOf(home);
  const [firstTab] = tabs;
  // The tabs depend on the home, so the chosen one may be missing; the first then stands in.
  // `chosenTab` is kept and applies again once its tab is back.
  const tab = tabs.find(({ value }) => value === chosenTab) ?? firstTab;
  // An undefined `staList` means unknown and differs from an empty one: unknown gives no counts
  // and no `OffHours`, while an empty list gives counts of 0 and does render `OffHours`.
  const { staList, isPreliminary, isUnmarked } = clients.isAway ? {} : (clients.query.data ?? {});
  // After a failed read the stored settings may be out of date, so they give no reason to warn
  // about the password.
  const openWifi = error ? undefined : openWifiOf(home);
  if (!tab) return null;
  // `stickyHeaderIndices` counts direct children, so the tabs must remain the second one. That is
  // why the optional notices share the first view.
  return (
    <WithLateNotices coveredHeight={0}>
      <ScrollView
        stickyHeaderIndices={[1]}
        contentContainerStyle={[styles.content, pageColumn()]}
        refreshControl={<RefreshControl refreshing={isPulled} onRefresh={onRefresh} />}
      >
        <View style={styles.above}>
          {error ? <StaleNotice error={error} onRetry={onRefresh} /> : <HomeTrouble home={home} onRetry={onRefresh} />}
          <RepeaterAway home={home} />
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
            onChange={chooseTab}
            tabs={tabs.map(({ value, label, holds }) => {
              // Until the marks of the clients are known, a number on this tab would mislead, so
              // it has none.
              const isCountUnknown = value === 'guarded' && (isPreliminary || isUnmarked);
              return { value, label, count: isCountUnknown ? undefined : staList?.filter(holds).length };
            })}
          />
        </View>
        <View style={styles.clients}>
          <HomeClients home={home} tab={tab} clients={clients} isStaleShown={!!error} />
        </View>
      </ScrollView>
    </WithLateNotices>
  );
}

/**
 * The tabs need their own background because the list scrolls beneath them once they stick.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingBottom: space.l },
  above: { gap: space.m, padding: space.l, paddingBottom: 0 },
  tabs: { paddingHorizontal: space.l, paddingVertical: space.xs, backgroundColor: Colors.bg1 },
  clients: { paddingHorizontal: space.l, paddingTop: space.xs },
});
