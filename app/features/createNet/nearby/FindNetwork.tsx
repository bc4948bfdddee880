import { useEffect, useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { mayUseWifi } from '#/components/network/mayUseWifi';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SignalBars } from '#/components/screen/SignalBars';
import { useWrite } from '#/core/changes/useWrite';
import { navigate, replace } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRun } from '#/core/useRun';
import { getQuestions } from '#/features/search';
import { platformName } from '#/platform/phone';
import { wifiFindAndConnect } from '#/services/device/phoneWifi';
import { kindOfWifi } from '../wizard/findDevice';
import { Searching } from '../wizard/Searching';
import { joinedDevice, ScanError, scanNearby } from './lookNearby';
import { NoSignal } from './NoSignal';
import type { NearbyWifi } from './nearbyWifis';

const discover = (SSID: string) => {
  if (kindOfWifi(SSID) === 'bridge') return navigate('BridgeCreate', { wifiName: SSID, isConnectCreate: true });
  navigate('FindNetTopo3', { SSID, isSsidConnected: true, isNewNetwork: true });
};
/** The user chooses the Wi-Fi in the phone's own list. */
const joinByHand = () => navigate('PrePareNetWifi3', { isNeedListenPing: false });

const SEARCH_SECONDS = 8;
/** New devices need this time to agree on one Wi-Fi. Until then, only the strongest is offered: the others may join it. */
const GROUPING_MS = 20000;
const SCAN_INTERVAL_MS = 23000;

const strongest = (wifis: NearbyWifi[]) => (wifis[0]?.isSingle === false ? wifis.slice(0, 1) : wifis);

const LOCATION_QUESTION = 7;
const NO_SIGNAL_QUESTION = 0;

const levelOf = ({ bars }: NearbyWifi) => (bars > 2 ? 3 : bars > 1 ? 2 : 1);

/** Looks for new devices near by: behind the phone's Wi-Fi, then among the Wi-Fis around it. */
export default function FindNetwork() {
  const t = I18n.t;
  const [isElsewhere, setElsewhere] = useState(false);
  const [isHelping, setHelping] = useState(false);
  const looked = useRef<Promise<string | undefined>>(undefined);
  const isAllowed = useRef(false);
  const heardFirst = useRef(0);
  const query = useRun(
    ['nearby', `${isElsewhere}`],
    async () => {
      // Asked once: a device counts the passwords that it refuses.
      looked.current ??= joinedDevice();
      const joined = isElsewhere ? undefined : await looked.current;
      // iPhones don't list Wi-Fis.
      if (joined || platformName === 'ios') return { isRunning: false, joined, wifis: [] };
      // Asked once: `mayUseWifi` tells the user why not, which later scans must not repeat.
      isAllowed.current ||= await mayUseWifi();
      if (!isAllowed.current) throw new ScanError(t('FindDev.openTip2'), LOCATION_QUESTION);
      const wifis = await scanNearby();
      if (wifis.length) heardFirst.current ||= Date.now();
      const isSettled = Date.now() - heardFirst.current >= GROUPING_MS;
      return { isRunning: wifis.length > 0, joined, wifis: isSettled ? wifis : strongest(wifis) };
    },
    SCAN_INTERVAL_MS,
  );
  const { isFetching } = query;
  // The phone may have gone elsewhere since an earlier visit.
  const data = query.isFetchedAfterMount ? query.data : undefined;
  useHeader({
    title: t(data?.wifis.length ? 'FindDev.findNewNet' : 'FindDev.netFound'),
    right: { label: t('FindDev.addConfigNet'), icon: 'plus', onPress: joinByHand },
  });
  const isNothingTold = platformName === 'ios' && !!data && !data.joined;
  useEffect(() => {
    if (isNothingTold) replace('PrePareNetWifi3', { isNeedListenPing: false });
  }, [isNothingTold]);

  const join = useWrite(
    async (ssid: string) => ({ ssid, isOn: (await wifiFindAndConnect(ssid, '')) === 0 }),
    [],
    ({ ssid, isOn }) => (isOn ? discover(ssid) : joinByHand()),
  );
  const help = () => {
    trackEvent(eventRecords.FaqNoWifi);
    setHelping(true);
  };
  const joined = data?.joined;
  const isNoneHeard = !!data && !joined && !data.wifis.length;
  const asked = data ? (isNoneHeard ? NO_SIGNAL_QUESTION : undefined) : (query.error as ScanError | null)?.question;
  return (
    <Screen
      foot={
        joined ? (
          [
            <Button key="other" onPress={() => setElsewhere(true)}>
              {t('FindDev.otherNet')}
            </Button>,
            <Button key="start" type="primary" onPress={() => discover(joined)}>
              {t('FindDev.startMana')}
            </Button>,
          ]
        ) : data ? (
          <Button loading={isFetching} onPress={() => void query.refetch()}>
            {t('common.refreshing')}
          </Button>
        ) : undefined
      }
    >
      <Reading
        query={{ ...query, data }}
        loading={<Searching seconds={SEARCH_SECONDS} title={t('FindDev.netFinding')} />}
        failure={t('FindDev.notFound')}
      >
        {({ wifis }) =>
          joined ? (
            <Empty
              icon="wifi"
              title={t('FindDev.connectBoktaTip1', { name: joined })}
              text={t('FindDev.connectBoktaTip2')}
            />
          ) : wifis.length ? (
            <>
              {wifis.length > 1 && wifis.some(({ isSingle }) => isSingle) ? (
                <Notice text={t(wifis[0]?.isSingle ? 'FindDev.netError' : 'FindDev.wifiListTip')} />
              ) : null}
              <Rows
                title={t('FindDev.findNet', { newNetworkCountEn: wifis.length })}
                note={t('FindDev.wifiConfigClick')}
              >
                {wifis.map((wifi) => (
                  <Row
                    key={wifi.ssid}
                    title={wifi.ssid}
                    note={wifi.isSingle ? t('FindDev.APNum') : undefined}
                    right={<SignalBars level={levelOf(wifi)} />}
                    disabled={join.isBusy}
                    onPress={() => join.run(wifi.ssid)}
                  />
                ))}
              </Rows>
            </>
          ) : (
            <Empty icon="radar" title={t('FindDev.noBoktaNet')} text={t('FindDev.clickAdd')} />
          )
        }
      </Reading>
      {asked === undefined ? null : (
        <Button type="text" onPress={() => navigate('Faq', { index: asked })}>
          {getQuestions()[asked]?.question}
        </Button>
      )}
      {data?.wifis.length ? (
        <Button type="text" onPress={help}>
          {t('FindDev.cannotFindBokta')}
        </Button>
      ) : null}
      <NoSignal isOpen={isHelping} onClosed={() => setHelping(false)} />
    </Screen>
  );
}
