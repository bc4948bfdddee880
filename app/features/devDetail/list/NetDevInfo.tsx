import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { Tabs } from '#/components/screen/Tabs';
import { space } from '#/components/theme';
import { Constant } from '#/core/constants/Constant';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled, listed } from '#/core/text/phrases';
import { queryClient, useRead } from '#/core/useRead';
import { readInstallingInTime } from '#/features/upgrade';
import { getWirelessBridgeQuality } from '#/model/devices/bridgeQuality';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { phoneUpgradesOf } from '#/model/devices/phoneUpgrades';
import { isRestarting } from '#/model/devices/sentAway';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { fetchOutdoorAPProductClass } from '#/services/cloud/deviceTypes';
import { navigationToDevDetail } from '../common/devicePage';
import { openWhyOffline } from '../common/whyOffline';
import { DeviceLine } from './DeviceLine';

type StateFilter = 'all' | 'ON' | 'OFF';
type DeviceList = {
  deviceList: DeviceRecord[];
  /** The serial numbers of devices that installed firmware when the list was read. */
  installing?: string[];
};

const empty: Record<StateFilter, string> = {
  all: 'NetInfoDetail.noDevice',
  ON: 'devDetail.noneOnline',
  OFF: 'devDetail.noneOffline',
};

const MAX_NAMES = 3;

/** Says which devices are offline, or only how many if there are more than a few. */
const offlineText = (offlineDevices: DeviceRecord[]) =>
  offlineDevices.length > MAX_NAMES
    ? I18n.t('NetInfoDetail.someOffline', { count: offlineDevices.length })
    : labelled(I18n.t('common.offline'), listed(offlineDevices.map(getDeviceName)));

/** The same for devices that are offline for another reason, which `label` says. */
const awayText = (label: string, devices: DeviceRecord[]) =>
  labelled(label, devices.length > MAX_NAMES ? devices.length : listed(devices.map(getDeviceName)));

const TYPING_PAUSE_MS = 400;

/** Returns the typed text once the user pauses. */
const useTextAfterPause = (typedText: string) => {
  const [text, setText] = useState(typedText);
  useEffect(() => {
    const pause = setTimeout(() => setText(typedText.trim()), TYPING_PAUSE_MS);
    return () => clearTimeout(pause);
  }, [typedText]);
  return text;
};

type Params = ScreenProps<'NetDevInfo'>['route']['params'];

const AWAITED_INTERVAL_MS = 15000;

/** Whether devices of the list will soon be back: they restart, or install firmware. */
const isAnyAwaited = ({ deviceList, installing }: DeviceList) =>
  !!installing?.length || deviceList.some((device) => isRestarting(device));

/**
 * Reads the devices of the list (`devices`), and then the quality of their wireless links (`links`, by serial number).
 * Reads them again until those are back that restart or install firmware.
 * Through the cloud (`fromNimbo`), `searchKey` finds devices by a text. `exceptionList`: devices with alarms; with
 * `LOQ`, only these are listed. `lnid`: the network's id on the phone.
 */
const useDevices = ({ network, fromNimbo, info = {}, exceptionList = [], LOQ }: Params, searchKey: string) => {
  const { productClass = '', workRole = '' } = info;
  const showsOnlyExceptions = !!LOQ && fromNimbo;
  const key = ['devices', network.lnid, fromNimbo ? 'cloud' : 'site'];
  const filter = {
    ...(productClass && { productClass }),
    ...(workRole && { workRole }),
    ...(fromNimbo && { require_sta: true, require_channel: true }),
    ...(fromNimbo && searchKey && { searchKey }),
  };
  const readAll = () => getDevicesList(network, fromNimbo, filter);
  const listKey = [...key, productClass, workRole, searchKey, showsOnlyExceptions ? 'given' : ''];
  const readDevices = async (): Promise<DeviceList> => {
    if (showsOnlyExceptions) return { deviceList: exceptionList };
    return fromNimbo ? readAll() : readAtMainDevice(network, readAll);
  };
  const lastList = queryClient.getQueryData<DeviceList>(listKey);
  const interval = lastList && isAnyAwaited(lastList) ? AWAITED_INTERVAL_MS : undefined;
  const readList = async () => {
    const list = await readDevices();
    if (list.deviceList.every(isOnlineNow)) return list;
    return { ...list, installing: fromNimbo ? await readInstallingInTime(network) : phoneUpgradesOf(network) };
  };
  const query = useRead<DeviceList>(listKey, readList, interval);
  const devices = useMemo(() => query.data?.deviceList ?? [], [query.data]);
  // The list doesn't wait for the links, which take long to read.
  const { data: newLinks } = useRead([...key, 'links', query.dataUpdatedAt], async () =>
    devices.length ? getWirelessBridgeQuality(network, devices, fromNimbo) : { code: 0, deviceList: [] },
  );
  // The rows keep the old ones until the new ones are there.
  const linkData = useRef<typeof newLinks>(undefined);
  if (newLinks?.code === 0) linkData.current = newLinks;
  const { deviceList: linkedDevices } = linkData.current ?? {};
  const links = useMemo(() => new Map(linkedDevices?.map((device) => [device.serialNumber, device])), [linkedDevices]);

  /** Shows another name until the list is read again. */
  const showName = (serialNumber: string, aliasName: string) =>
    queryClient.setQueryData<DeviceList>(listKey, (list) => ({
      ...list,
      deviceList: (list?.deviceList ?? []).map((device) =>
        device.serialNumber === serialNumber ? { ...device, aliasName } : device,
      ),
    }));
  return { query, devices, links, showName };
};

/**
 * Lists the devices of a network. The user can show only those that are online or offline, and in some networks search
 * for a text. A press opens the device's page, or its alarms if the list was opened for devices with alarms
 * (`exceptionList`). `fromNimbo`: through the cloud, not on site.
 */
export default function NetDevInfo({ route }: ScreenProps<'NetDevInfo'>) {
  const t = I18n.t;
  const { network, fromNimbo, info = {}, exceptionList = [], refresh } = route.params;
  useHeader({ title: info.title || t('common.deviceList'), subtitle: network.networkName });
  const [state, setState] = useState<StateFilter>('all');
  const [typedText, setTypedText] = useState('');
  const searchKey = useTextAfterPause(typedText);
  const maySearch = Constant.isIntlVersion() && fromNimbo && network.businessType !== 'AC';
  const { query, devices, links, showName } = useDevices(route.params, searchKey);
  const { data: outdoorModels } = useRead(['outdoorModels'], async () =>
    Constant.isIntlVersion() ? fetchOutdoorAPProductClass() : {},
  );
  const shownDevices = useMemo(
    () => devices.filter(({ onlineStatus }) => state === 'all' || (onlineStatus === 'ON') === (state === 'ON')),
    [devices, state],
  );

  /** Reads the list again, unless a read is under way. */
  const renew = () => void query.refetch({ cancelRefetch: false });
  /** Reads the list again after a device was removed on its page. */
  const parentRefresh = () => {
    setState('all');
    renew();
    refresh?.();
  };
  /** Opens a device's page, or its alarms. */
  const open = (device: DeviceRecord) => {
    const models = (outdoorModels as { data?: string[] } | undefined)?.data ?? [];
    // The links may have been read with an older record of the device.
    const item = { ...links.get(device.serialNumber), ...device, isOutdoor: models.includes(device.productClass) };
    const index = device.serialNumber;
    // Called after the device was renamed on its page.
    const cb = (aliasName: string) => showName(device.serialNumber, aliasName);
    if (exceptionList.length) {
      const target = { network, fromNimbo, localOnly: !fromNimbo };
      navigate('DiagnosisInfoList', { ...target, item, index, info, cb, parentRefresh });
    } else {
      void navigationToDevDetail(network, item, fromNimbo, info, undefined, index, parentRefresh, cb);
    }
  };

  const restartingDevices = devices.filter(isRestarting);
  const otherDevices = devices.filter((device) => !isOnlineNow(device) && !isRestarting(device));
  const isUpdating = ({ serialNumber }: DeviceRecord) => !!query.data?.installing?.includes(serialNumber);
  const updatingDevices = otherDevices.filter(isUpdating);
  const offlineDevices = otherDevices.filter((device) => !isUpdating(device));
  const showsOffline = state !== 'ON' && !searchKey;
  return (
    <Screen
      scroll={false}
      top={
        <>
          {maySearch ? (
            <SearchField value={typedText} onChangeText={setTypedText} placeholder={t('devDetailIntl.searchTip')} />
          ) : null}
          {exceptionList.length ? null : (
            <Tabs<StateFilter>
              tabs={[
                { value: 'all', label: t('common.all') },
                { value: 'ON', label: t('common.online') },
                { value: 'OFF', label: t('common.offline') },
              ]}
              value={state}
              onChange={(newState) => {
                setState(newState);
                renew();
              }}
            />
          )}
        </>
      }
    >
      {query.error && shownDevices.length ? <StaleNotice error={query.error} onRetry={renew} /> : null}
      {offlineDevices.length && showsOffline ? (
        <LateNotice
          text={offlineText(offlineDevices)}
          action={t('devDetail.why')}
          onAction={() => openWhyOffline(network, fromNimbo)}
        />
      ) : null}
      {updatingDevices.length && showsOffline ? (
        <LateNotice
          tone="primary"
          icon="progress-clock"
          text={awayText(t('deviceUpdate.upgrading'), updatingDevices)}
        />
      ) : null}
      {restartingDevices.length && showsOffline ? (
        <LateNotice tone="primary" icon="restart" text={awayText(t('devDetail.restarting'), restartingDevices)} />
      ) : null}
      {shownDevices.length ? (
        <LongRows
          // Another choice starts at the top of the list.
          key={`${state} ${searchKey}`}
          data={shownDevices}
          keyExtractor={({ serialNumber }) => serialNumber}
          refreshing={query.isRefetching}
          onRefresh={renew}
          renderRow={(device) => (
            <DeviceLine
              device={device}
              link={links.get(device.serialNumber)}
              fromNimbo={fromNimbo}
              isUpdating={isUpdating(device)}
              onPress={() => open(device)}
            />
          )}
        />
      ) : (
        <View style={styles.page}>
          <Reading query={query} failure={t('device.getDeviceListFail')}>
            {() => <Empty icon="wangluo" title={t(searchKey ? 'devDetail.noneFound' : empty[state])} />}
          </Reading>
        </View>
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { padding: space.l, gap: space.m } });
