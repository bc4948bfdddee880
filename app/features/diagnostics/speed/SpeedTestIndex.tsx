import { useEffect, useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Dialog } from '#/components/overlay/Dialog';
import { tell } from '#/components/overlay/tell';
import { Intro } from '#/components/screen/Intro';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { toast } from '#/core/helpers/toast';
import { useWhenInFront } from '#/core/inFront';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n, withUnit } from '#/core/text/I18n';
import { locationMode, readJoinedPoint, switchWifiAndReadSsid } from '#/services/device/phoneWifi';
import { missingWifi } from '../missingWifi';
import { isOnWifi, leftWifi, measurePhone, type PhoneProgress } from './measurePhone';
import { signalClass, useWifiFacts, WEAK_SIGNAL_DBM, type WifiFacts } from './useWifiFacts';

const t = I18n.t;

/**
 * Shows the phone's Wi-Fi, and at a press tests how fast the Internet is on this phone. The report then replaces the
 * page; if the user closes the page before, the test ends.
 */
export default function SpeedTestIndex({ route }: ScreenProps<'SpeedTestIndex'>) {
  const { network, topoType, enterKey } = route.params ?? {};
  const { data: facts, refetch } = useWifiFacts();
  const [progress, setProgress] = useState<PhoneProgress>();
  const runningTest = useRef<AbortController>(undefined);
  useEffect(() => () => runningTest.current?.abort(), []);
  const [leavePage, setLeavePage] = useState<() => void>();
  useWhenInFront(!!leavePage, () => leavePage?.());

  const changeWifi = () =>
    Dialog.confirm({
      title: t('speedTest.changeWifi'),
      content: t('speedTest.changeWifiTip'),
      confirmText: t('speedTest.change'),
      onConfirmPress: async () => {
        const ssid = await switchWifiAndReadSsid().catch(() => '');
        await refetch();
        if (!ssid) setTimeout(() => tell('common.notice', t('speedTest.notConnWifi')), 500);
      },
    });
  useHeader({
    title: t('speedTest.title'),
    subtitle: facts && wifiName(facts),
    right: enterKey === 'TOOL' && !progress ? { label: t('speedTest.change'), onPress: changeWifi } : undefined,
  });

  /**
   * Runs the test. Then its report replaces this page or, if the test has failed, the page closes and a message says
   * why. `ssidName`: the phone's Wi-Fi, empty on mobile data.
   */
  const measure = async (ssidName: string) => {
    if (runningTest.current) return;
    const controller = new AbortController();
    runningTest.current = controller;
    setProgress({});
    try {
      const netRss = ssidName ? (await readJoinedPoint()).signal : undefined;
      const testResult = await measurePhone(ssidName, controller.signal, (change) =>
        setProgress((current) => ({ ...current, ...change })),
      );
      // From the tools ("TOOL"), the user may have joined a Wi-Fi of another network.
      const isOtherNetwork = enterKey === 'TOOL' && network && (await missingWifi(network));
      const owner = { network: isOtherNetwork ? undefined : network, topoType, enterKey };
      setLeavePage(() => () => replace('SpeedTestResult', { ...owner, testResult, netRss }));
    } catch (error) {
      if (controller.signal.aborted) return;
      setLeavePage(() => () => {
        toast.showCenterTips((error as Error).message, 3000);
        back(route);
      });
    }
  };

  /** Starts the test if the phone is still on its Wi-Fi; on mobile data, asks the user first. */
  const checkAndMeasure = async ({ ssidName }: WifiFacts) => {
    trackEvent(eventRecords.evStartSpeedTest);
    // Without the location service (0), the phone doesn't tell its Wi-Fi.
    if ((await locationMode()) === 0) return tell('common.notice', t('projectV2.needLocationService'));
    if (!ssidName) {
      Dialog.confirm({
        title: t('common.notice'),
        content: t('speedTest.speedTest4GTips'),
        confirmText: t('speedTest.startTestSpeed'),
        onConfirmPress: () => measure(''),
      });
      return;
    }
    if (!(await isOnWifi(ssidName))) return toast.showCenterTips(leftWifi(ssidName).message, 2000);
    await measure(ssidName);
  };

  if (!facts) {
    return (
      <Screen>
        <Skeleton />
      </Screen>
    );
  }
  if (progress) {
    return (
      <Screen>
        <TestProgress {...progress} />
      </Screen>
    );
  }
  return (
    <Screen
      centred
      foot={
        <Button type="primary" onPress={() => checkAndMeasure(facts)}>
          {t('speedTest.startTestSpeed')}
        </Button>
      }
    >
      <Intro icon="cesu_new" text={t('speedTest.whatIsMeasured')} />
      <Rows>
        <Row
          icon={facts.ssidName ? 'wifi' : 'radio-tower'}
          title={facts.ssidName || t('speedTest.unconnectWifi')}
          note={facts.ssidName ? [t(signalClass(facts.rss)), facts.accessType].filter(Boolean).join(' · ') : undefined}
        />
      </Rows>
      {facts.rss !== undefined && facts.rss < WEAK_SIGNAL_DBM ? <Notice text={t('speedTest.connSignalWeak')} /> : null}
    </Screen>
  );
}

const wifiName = ({ ssidName }: WifiFacts) =>
  ssidName ? t('speedTest.connected', { ssid: ssidName }) : t('speedTest.unconnectWifi');

/** Shows how far the test has come, and the present rate. */
function TestProgress({ way, speed, scale, serverName, ispName }: PhoneProgress) {
  const server = [...new Set([serverName, ispName])].filter(Boolean).join(' · ');
  return (
    <RunProgress
      needsPhone
      percent={speed && scale ? (100 * speed) / scale : undefined}
      figure={speed === undefined ? undefined : withUnit(speed, 'Mbps', speed < 100 ? 2 : 1)}
      title={way ? t(`speedTest.${way}`) : t('speedTest.server')}
      note={server}
    />
  );
}
