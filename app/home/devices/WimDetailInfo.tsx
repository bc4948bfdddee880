import { useEffect, useState } from 'react';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { ClientRow } from '#/features/clients';
import { type DevicePage, HomeRouterPage, type OwnClients } from '#/features/devDetail';
import { type AclStaInfo, getAclStaInfoList } from '#/model/clients/aclClients';

const SHOWN_FIRST = 4;

function Clients({ page, own }: { page: DevicePage; own: OwnClients }) {
  const t = I18n.t;
  const { network, fromNimbo } = page;
  const updateProjectSta = page.updateProjectSta as ((all: AclStaInfo[]) => void) | null | undefined;
  const [isWhole, setWhole] = useState(false);
  const key = ['device', page.item.serialNumber, fromNimbo ? 'cloud' : 'site', 'homeClients'];
  const read = useRead(key, () => getAclStaInfoList(network, fromNimbo));
  const { staList, isUnmarked } = read.data ?? {};
  // A router takes seconds to tell who is there. The home page has asked it before.
  const known = queryClient.getQueriesData<{ staList?: AclStaInfo[] }>({ queryKey: ['home', network.lnid, 'clients'] });
  const data = read.data ?? known.find(([, earlier]) => earlier)?.[1];
  useEffect(() => {
    // The home page may know who is guarded.
    if (staList && !isUnmarked) updateProjectSta?.(staList);
  }, [staList, isUnmarked, updateProjectSta]);
  const open = (item: AclStaInfo) =>
    navigate('HomeStaInfo', {
      ...{ item, network, fromNimbo, staList: data?.staList, index: item.mac },
      cb: () => void queryClient.invalidateQueries({ queryKey: key }),
      guardCb: () => void queryClient.invalidateQueries({ queryKey: key }),
    });
  return (
    <Reading read={{ ...read, data }} failure={t('homeDevice.clientsUnread')} loading={<Skeleton rows={2} />}>
      {({ staList: all = [] }) => {
        const clients = own(all).filter(({ onlineStatus }) => onlineStatus !== 'OFF');
        const shown = isWhole ? clients : clients.slice(0, SHOWN_FIRST);
        // The router's are those of the whole home.
        const title = page.item.devMode === 'ROUTER' ? 'homeDevice.clientsOfHome' : 'homeDevice.clients';
        return (
          <Rows title={t(title, { count: clients.length })}>
            {shown.map((client) => (
              <ClientRow key={client.mac} client={client} fromNimbo={fromNimbo} onPress={() => open(client)} />
            ))}
            {shown.length < clients.length ? (
              <Row title={t('components.showAll')} arrow={false} onPress={() => setWhole(true)} />
            ) : null}
            {clients.length ? null : <Row title={t('homeDevice.noClients')} />}
          </Rows>
        );
      }}
    </Reading>
  );
}

/** A router or node of the home. */
export default function WimDetailInfo({ route }: ScreenProps<'WimDetailInfo'>) {
  const page = route.params;
  return <HomeRouterPage page={page} clients={(own) => <Clients page={page} own={own} />} />;
}
