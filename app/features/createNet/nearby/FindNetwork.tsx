import { useReducer, useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { mayUseWifi } from '#/components/network/mayUseWifi';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SignalBars } from '#/components/screen/SignalBars';
import { useWrite } from '#/core/changes/useWrite';
import { poll } from '#/core/helpers/poll';
import { useWhenInFront } from '#/core/inFront';
import { navigate, replace } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useRun } from '#/core/useRun';
import { getQuestions } from '#/features/search';
import { platformName } from '#/platform/phone';
import { readCurrentSsid, wifiFindAndConnect } from '#/services/device/phoneWifi';
import { kindOfWifi } from '../wizard/findDevice';
import { Searching } from '../wizard/Searching';
import { isDeviceBehind, ScanError, scanNearby } from './lookNearby';
import { NoSignal } from './NoSignal';
import type { NearbyWifi } from './nearbyWifis';

/** Opens the next step for a device's Wi-Fi. */
const openWifi = (SSID: string) => {
  if (kindOfWifi(SSID) === 'bridge') return navigate('BridgeCreate', { wifiName: SSID, isConnectCreate: true });
  navigate('FindNetTopo3', { SSID, isSsidConnected: true, isNewNetwork: true });
};
/** The user chooses the Wi-Fi in the phone's own list. */
const joinByHand = () => navigate('PrePareNetWifi3', { isNeedListenPing: false });

const SEARCH_SECONDS = 8;
/** New devices need this time to agree on one Wi-Fi. */
const GROUPING_MS = 20000;
const SCAN_INTERVAL_MS = 23000;
const WIFI_INTERVAL_MS = 3000;

const strongest = (wifis: NearbyWifi[]) => (wifis[0]?.isSingle === false ? wifis.slice(0, 1) : wifis);

const LOCATION_QUESTION = 7;
const NO_SIGNAL_QUESTION = 0;

const levelOf = ({ bars }: NearbyWifi) => (bars > 2 ? 3 : bars > 1 ? 2 : 1);

type WifisProps = { wifis: NearbyWifi[]; isBusy: boolean; onChoose: (ssid: string) => void };

/** Waits for the name of the phone's Wi-Fi: between two of them, the phone is on none for a moment. */
const readNextSsid = async () => (await poll(readCurrentSsid, Boolean, { every: 500, tries: 8 })) ?? '';

/** Calls `onLeft` once the phone has left the Wi-Fi `ssid`. */
const useWifiEnd = (ssid: string | undefined, onLeft: () => void) => {
  const readWifi = async () => {
    const isLeft = !!ssid && (await readNextSsid()) !== ssid;
    if (isLeft) onLeft();
    return { isLeft };
  };
  useRead(['nearby', 'phone', ssid ?? ''], readWifi, ssid ? WIFI_INTERVAL_MS : undefined);
};

/**
 * Returns the name of the phone's Wi-Fi if a device is behind it, until the phone leaves it. Otherwise returns the
 * Wi-Fis of new devices around the phone, and goes on scanning while it finds some. `refetch` also asks the device
 * again. `startAnew` also forgets what was found. `skipJoinedWifi`: for a user who wants another network than the one
 * that the phone has joined.
 */
const useNearbyDevices = () => {
  const [skippedSsid, setSkippedSsid] = useState<string>();
  /** The phone's Wi-Fi, and whether a device is behind it. */
  const phoneWifi = useRef<{ ssid: string; hasDevice: Promise<boolean> }>(undefined);
  /** Whether the phone may scan. Asked once: `mayUseWifi` tells the user why not, which later scans must not repeat. */
  const permission = useRef<Promise<boolean>>(undefined);
  const firstFoundAt = useRef(0);
  const [search, startAnew] = useReducer((count: number) => count + 1, 0);
  const query = useRun(
    ['nearby', 'devices', skippedSsid ?? '', search],
    async () => {
      const ssid = await (phoneWifi.current ? readNextSsid() : readCurrentSsid());
      let joinedSsid: string | undefined;
      if (ssid && ssid !== skippedSsid) {
        // Asked once for each Wi-Fi: a device counts the passwords that it refuses.
        if (phoneWifi.current?.ssid !== ssid) phoneWifi.current = { ssid, hasDevice: isDeviceBehind(ssid) };
        if (await phoneWifi.current.hasDevice) joinedSsid = ssid;
      }
      // iPhones don't list Wi-Fis.
      if (joinedSsid || platformName === 'ios') return { isRunning: false, joinedSsid, wifis: [] };
      permission.current ??= mayUseWifi();
      if (!(await permission.current)) throw new ScanError(I18n.t('FindDev.openTip2'), LOCATION_QUESTION);
      const wifis = await scanNearby();
      if (wifis.length) firstFoundAt.current ||= Date.now();
      // Until new devices have agreed on one Wi-Fi, only the strongest is offered: the others may join it.
      const areGrouped = Date.now() - firstFoundAt.current >= GROUPING_MS;
      return { isRunning: wifis.length > 0, joinedSsid, wifis: areGrouped ? wifis : strongest(wifis) };
    },
    SCAN_INTERVAL_MS,
  );
  useWifiEnd(query.data?.joinedSsid, startAnew);
  const refetch = () => {
    phoneWifi.current = undefined;
    permission.current = undefined;
    return query.refetch();
  };
  const skipJoinedWifi = () => setSkippedSsid(query.data?.joinedSsid);
  return { ...query, refetch, startAnew, skipJoinedWifi };
};

/** Lists the Wi-Fis of new devices, for the user to choose one. Warns if some of them lead to a single device only. */
function NearbyWifis({ wifis, isBusy, onChoose }: WifisProps) {
  const t = I18n.t;
  const hasSingleDevices = wifis.some(({ isSingle }) => isSingle);
  const areAllSingle = wifis.every(({ isSingle }) => isSingle);
  return (
    <>
      {wifis.length > 1 && hasSingleDevices ? (
        <LateNotice text={t(areAllSingle ? 'FindDev.netError' : 'FindDev.wifiListTip')} />
      ) : null}
      <Rows title={t('FindDev.findNet', { newNetworkCountEn: wifis.length })} note={t('FindDev.wifiConfigClick')}>
        {wifis.map((wifi) => (
          <Row
            key={wifi.ssid}
            title={wifi.ssid}
            note={wifi.isSingle ? t('FindDev.APNum') : undefined}
            right={<SignalBars level={levelOf(wifi)} />}
            disabled={isBusy}
            onPress={() => onChoose(wifi.ssid)}
          />
        ))}
      </Rows>
    </>
  );
}

/**
 * Finds new devices near by. If the phone is already on a device's Wi-Fi, the user can go on with it or look for
 * others; if not, he chooses among the Wi-Fis around. iPhones can't list those, so there he joins one by hand.
 */
export default function FindNetwork() {
  const t = I18n.t;
  const [isHelping, setHelping] = useState(false);
  const query = useNearbyDevices();
  const { isFetching } = query;
  const join = useWrite(
    async (ssid: string) => ({ ssid, isOn: (await wifiFindAndConnect(ssid, '')) === 0 }),
    [],
    ({ ssid, isOn }) => (isOn ? openWifi(ssid) : joinByHand()),
  );
  // The phone may have gone elsewhere since an earlier visit.
  const newestData = query.isFetchedAfterMount ? query.data : undefined;
  const shownData = useRef(newestData);
  // While the phone joins the Wi-Fi that the user has chosen, the list stays.
  if (!join.isBusy) shownData.current = newestData;
  const data = shownData.current;
  useHeader({
    title: t(data?.wifis.length ? 'FindDev.findNewNet' : 'FindDev.netFound'),
    right: { label: t('FindDev.addConfigNet'), icon: 'plus', onPress: joinByHand },
  });
  const isWithoutList = platformName === 'ios' && !!data && !data.joinedSsid;
  useWhenInFront(isWithoutList, () => replace('PrePareNetWifi3', { isNeedListenPing: false }));

  /** Goes on with the phone's Wi-Fi, unless the phone has just left it. */
  const start = useWrite(
    async (ssid: string) => ({ ssid, isOn: (await readCurrentSsid()) === ssid }),
    [],
    ({ ssid, isOn }) => (isOn ? openWifi(ssid) : query.startAnew()),
  );
  const openHelp = () => {
    trackEvent(eventRecords.FaqNoWifi);
    setHelping(true);
  };
  const joinedSsid = data?.joinedSsid;
  const hasFoundNothing = !!data && !joinedSsid && !data.wifis.length;
  const failureQuestion = data ? undefined : (query.error as ScanError | null)?.question;
  /** The help question that explains why no device was found. */
  const helpQuestion = hasFoundNothing ? NO_SIGNAL_QUESTION : failureQuestion;
  return (
    <Screen
      foot={
        joinedSsid
          ? [
              <Button key="other" onPress={query.skipJoinedWifi}>
                {t('FindDev.otherNet')}
              </Button>,
              <Button key={joinedSsid} type="primary" loading={start.isBusy} onPress={() => start.run(joinedSsid)}>
                {t('FindDev.startMana')}
              </Button>,
            ]
          : data
            ? [
                // Below the list it would move whenever a scan finds more.
                ...(data.wifis.length
                  ? [
                      <Button key="help" type="text" onPress={openHelp}>
                        {t('FindDev.cannotFindBokta')}
                      </Button>,
                    ]
                  : []),
                <Button key="again" loading={isFetching} onPress={() => void query.refetch()}>
                  {t('common.refreshing')}
                </Button>,
              ]
            : undefined
      }
    >
      <Reading
        query={{ ...query, data }}
        loading={<Searching seconds={SEARCH_SECONDS} title={t('FindDev.netFinding')} />}
        failure={t('FindDev.notFound')}
      >
        {({ wifis }) =>
          joinedSsid ? (
            <Empty
              icon="wifi"
              title={t('FindDev.connectBoktaTip1', { name: joinedSsid })}
              text={t('FindDev.connectBoktaTip2')}
            />
          ) : wifis.length ? (
            <NearbyWifis wifis={wifis} isBusy={join.isBusy} onChoose={join.run} />
          ) : (
            <Empty icon="radar" title={t('FindDev.noBoktaNet')} text={t('FindDev.clickAdd')} />
          )
        }
      </Reading>
      {helpQuestion === undefined ? null : (
        <Button type="text" onPress={() => navigate('Faq', { index: helpQuestion })}>
          {getQuestions()[helpQuestion]?.question}
        </Button>
      )}
      <NoSignal isOpen={isHelping} onClosed={() => setHelping(false)} />
    </Screen>
  );
}
