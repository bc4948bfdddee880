import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { Unfold } from '#/components/screen/Unfold';
import { space } from '#/components/theme';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ClientRow } from '#/features/clients';
import { type DevicePage, HomeRouterPage, type OwnClients } from '#/features/devDetail';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { useHomeClients } from '../project/clients/useHomeClients';

const FIRST_CLIENTS_COUNT = 4;

/**
 * Lists the clients of a router: first a few, and all after a tap. `ownClientsOf` picks them from the clients of the
 * home.
 */
function Clients({ page, ownClientsOf }: { page: DevicePage; ownClientsOf: OwnClients }) {
  const t = I18n.t;
  const { network, fromNimbo } = page;
  const [areAllShown, setAllShown] = useState(false);
  const { query, staList } = useHomeClients(network);
  const open = (item: AclStaInfo) => navigate('HomeStaInfo', { item, network, fromNimbo, index: item.mac });
  return (
    <Reading query={query} failure={t('homeDevice.clientsUnread')} loading={<Skeleton rows={2} />}>
      {() => {
        const clients = ownClientsOf(staList).filter(({ onlineStatus }) => onlineStatus !== 'OFF');
        const shownClients = areAllShown ? clients : clients.slice(0, FIRST_CLIENTS_COUNT);
        // All clients of the home go online through its first router ("ROUTER"), so they are all listed there.
        const title = page.item.devMode === 'ROUTER' ? 'homeDevice.clientsOfHome' : 'homeDevice.clients';
        return (
          <Rows title={t(title, { count: clients.length })}>
            {shownClients.map((client) => (
              <ClientRow key={client.mac} client={client} fromNimbo={fromNimbo} onPress={() => open(client)} />
            ))}
            {shownClients.length < clients.length ? (
              <View style={styles.more}>
                <Unfold text={t('components.showAll')} onPress={() => setAllShown(true)} />
              </View>
            ) : null}
            {clients.length ? null : <Row title={t('homeDevice.noClients')} />}
          </Rows>
        );
      }}
    </Reading>
  );
}

const styles = StyleSheet.create({ more: { marginHorizontal: space.l } });

/** The page of one of the home's routers, with the clients on it. */
export default function WimDetailInfo({ route }: ScreenProps<'WimDetailInfo'>) {
  const page = route.params;
  return <HomeRouterPage page={page} clients={(ownClients) => <Clients page={page} ownClientsOf={ownClients} />} />;
}
