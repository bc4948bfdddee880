import { useEffect, useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { askName } from '#/components/overlay/askName';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { Skeleton } from '#/components/screen/Skeleton';
import { Tabs } from '#/components/screen/Tabs';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { useWhenInFront } from '#/core/inFront';
import { back, type ScreenProps } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { renameInCloud } from '#/model/devices/renameInCloud';
import { mayWrite } from '#/model/share/isShared';
import { checkEditDeviceName } from '#/model/validators';
import { ClientSheet } from './ClientSheet';
import { ClientTiles } from './ClientTiles';
import { HighDensityRadioInfo } from './HighDensityRadioInfo';
import { PointCard } from './PointCard';
import { type DensitySta, isSlow } from './rates';
import { getHdApStaList, getHighDensityDetail, readRadios } from './service';

const words = (key: string, params?: object) => I18n.t(`HighDensityLumo.${key}`, params);

/**
 * Shows the access points of a crowded room, with a tab for each place, and the clients or radios of the chosen one.
 * Goes back with a message if the room has none or can't be read. Calls `refresh` when it closes.
 */
export default function HighDensityLumo({ route }: ScreenProps<'HighDensityLumo'>) {
  const { network, refresh } = route.params;
  useHeader({ title: words('title'), subtitle: network.networkName });
  const [shownId, setShownId] = useState(route.params.locationId ?? 1);
  const [tab, setTab] = useState<'clients' | 'radios'>('clients');
  const [client, setClient] = useState<DensitySta>();

  const key = ['densityPoints', network.lnid];
  const { data: room, error, isFetching } = useRead(key, () => getHighDensityDetail(network));
  const place = room?.places.find(({ locationId }) => locationId === shownId);
  const pointKey = ['densityPoint', network.lnid, place?.sn ?? ''];
  const clients = useRead([...pointKey, 'clients'], async () => (place ? getHdApStaList(network, place.sn) : []));
  const radios = useRead([...pointKey, 'radios'], async () => (place ? readRadios(network, place) : []));
  const rename = useWrite(
    (name: string) => renameInCloud(network, place?.sn ?? '', name),
    key,
    () => toast.success(I18n.t('netInfo.updateTerminalNameSuccess')),
  );

  const hasPlaces = !!room?.places.length;
  const isEmpty = !hasPlaces && !isFetching;
  const reason = room ? I18n.t('HighDensityLumoOverview.noDataTip1') : reasonOf(error);
  useWhenInFront(isEmpty, () => {
    toast.showCenterTips(reason || I18n.t('common.unknownError'));
    back(route);
  });
  const onClose = useRef(refresh);
  useEffect(() => () => onClose.current?.(), []);

  if (!room || !hasPlaces) {
    return (
      <Screen>
        <Skeleton />
      </Screen>
    );
  }
  const { slowLimit, places } = room;
  const askForName = () =>
    askName({
      title: I18n.t('netInfo.updateDevName'),
      id: place?.sn,
      name: place?.devName ?? '',
      check: (name) => checkEditDeviceName(name, place?.devName),
      onConfirm: rename.run,
    });
  return (
    <Screen
      top={
        <Tabs
          tabs={places.map(({ locationId }) => ({
            value: locationId,
            label: words('place', { number: locationId }),
          }))}
          value={shownId}
          onChange={setShownId}
        />
      }
    >
      <PointCard
        room={room}
        shownId={shownId}
        place={place}
        clientCount={clients.data?.length}
        slowCount={clients.data?.filter((densityClient) => isSlow(densityClient, slowLimit)).length}
        onRename={mayWrite(network) === false ? undefined : askForName}
      />
      <Segments
        options={[
          { value: 'clients', label: words('staInfo') },
          { value: 'radios', label: words('radioInfo') },
        ]}
        value={tab}
        onChange={setTab}
      />
      {tab === 'clients' ? (
        <Reading query={clients}>
          {(list) => <ClientTiles clients={list} slowLimit={slowLimit} onPress={setClient} />}
        </Reading>
      ) : (
        <Reading
          query={radios}
          loading={<Skeleton kind="block" />}
          isEmpty={(list) => !list.length}
          empty={<Empty icon="ap" title={I18n.t('common.noData')} />}
        >
          {(list) => <HighDensityRadioInfo radioList={list} />}
        </Reading>
      )}
      <ClientSheet
        client={client}
        place={place}
        radioList={radios.data ?? []}
        slowLimit={slowLimit}
        onClose={() => setClient(undefined)}
        onMore={() => {
          setClient(undefined);
          setTab('radios');
        }}
      />
    </Screen>
  );
}
