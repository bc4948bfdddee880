import { useEffect, useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askBefore } from '#/components/overlay/askBefore';
import { Notice } from '#/components/screen/Notice';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { push, type ScreenProps } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { useCountdown } from '#/core/useCountdown';
import { useRead } from '#/core/useRead';
import { removeDevice } from '#/features/devDetail';
import { clearAddDeviceHistoryList } from '#/model/create/addDeviceHistory';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { isManagedSwitch } from '#/model/scene/config/SceneSwitch';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { ComingDevices } from './find/ComingDevices';
import { hasGateway, lookForDevices, wakeDevices } from './find/comingOnline';
import { Discovery } from './find/Discovery';
import { trackDiscovery } from './find/trackDiscovery';

const words = (key: string, params?: object) => I18n.t(`topoFind.${key}`, params);

/** After this time, the user is asked what to do about devices that are still missing. */
const WAIT_SECONDS = 120;
const POLL_INTERVAL_MS = 5000;

/**
 * Lets the user remove a device from the network, once he has confirmed that. `queryKey`: the key of the list of
 * devices.
 */
const useDeviceRemoval = ({ network, fromNimbo }: NetworkTarget, queryKey: string[]) => {
  const remove = useWrite(
    (item: DeviceRecord) => removeDevice({ network, fromNimbo, item }),
    queryKey,
    () => toast.success(I18n.t('devDetail.delOffDevSuccess')),
  );
  const askToRemove = (device: DeviceRecord) => {
    const title = words('removeTitle', { device: device.productClass || device.serialNumber });
    askBefore({ title, message: words('removeText'), act: words('remove') }, () => remove.run(device));
  };
  return { askToRemove, isBusy: remove.isBusy };
};

/** Says how many devices are still offline, or if none is, how many are online. */
const ResultNotice = ({ devices, isWithoutGateway }: { devices: DeviceRecord[]; isWithoutGateway: boolean }) => {
  const offlineCount = devices.filter((device) => !isOnlineNow(device)).length;
  if (offlineCount) return <Notice text={words('offlineCheckText3', { count: offlineCount })} />;
  if (!devices.length) return <Notice text={words('nobody')} />;
  const managedCount = devices.filter(isManagedSwitch).length;
  const text = managedCount ? 'onlineCheckTextTaz' : 'onlineCheckText';
  const counts = { count: devices.length, tazCount: managedCount };
  return <Notice tone="primary" text={words(isWithoutGateway ? 'onlineCheckText1' : text, counts)} />;
};

/**
 * Shows which devices of a new network are online, until all are or two minutes are over. Then the user can wait again,
 * remove missing devices, or go on: to the search for how the devices are connected, or without a gateway to the
 * settings. `isPatient`: he waits for devices that the cloud doesn't list yet, so the whole time has to pass.
 */
export default function PageTopoFind({ route }: ScreenProps<'PageTopoFind'>) {
  const { params } = route;
  const { network, fromNimbo = true, isFirstEnter = false, resultDeviceList = [] } = params;
  const [phase, setPhase] = useState<'wait' | 'check' | 'find'>('wait');
  const [isPatient, setIsPatient] = useState(false);
  const enterTime = useRef(Date.now()).current;

  const key = ['devices coming online', network.lnid];
  const query = useRead(key, () => lookForDevices(network), phase === 'find' ? undefined : POLL_INTERVAL_MS);
  // Until the cloud lists the devices, those found on site count as offline.
  const devices = query.data?.deviceList ?? resultDeviceList.map((device) => ({ ...device, onlineStatus: 'OFF' }));
  const offlineDevices = devices.filter((device) => !isOnlineNow(device));
  const onlineCount = devices.length - offlineDevices.length;
  const isComplete = query.isFetchedAfterMount && onlineCount > 0 && !offlineDevices.length;

  const { secondsLeft, start: startCountdown } = useCountdown(WAIT_SECONDS, () => {
    if (phase !== 'wait') return;
    if (offlineDevices.length) void wakeDevices(network, offlineDevices);
    setPhase('check');
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the first wait begins with the page
  useEffect(startCountdown, []);
  useEffect(() => {
    if (phase === 'wait' && isComplete && !isPatient) setPhase('check');
  }, [phase, isComplete, isPatient]);

  const removal = useDeviceRemoval({ network, fromNimbo }, key);
  const record = (next: string) => trackDiscovery(network, 'PAGE_TOPO', isFirstEnter, { endTime: Date.now(), next });
  const waitAgain = () => {
    // So that the user can add a device again that he has removed.
    clearAddDeviceHistoryList();
    setIsPatient(true);
    setPhase('wait');
    startCountdown();
    record('reWaitDevOnline');
  };
  // The cloud may list a gateway that was found on site later than the other devices.
  const isWithoutGateway = params.showAddDev ?? !hasGateway([...devices, ...resultDeviceList]);
  const goOn = () => {
    if (!isWithoutGateway) {
      record('toTopo');
      return setPhase('find');
    }
    const { sceneSelected = '' } = params;
    push('NoneGwConfig', { network, fromNimbo: true, sceneSelected, isFirstEnter, deviceList: devices });
  };

  useHeader({ title: words(phase === 'find' ? 'mapTitle' : 'title') });
  if (phase === 'find') return <Discovery params={params} enterTime={enterTime} onOver={() => setPhase('check')} />;

  const isWaiting = phase === 'wait';
  /**
   * Returns the buttons that make sense now: to wait again for missing devices, to go on with the set-up, or both.
   * There is none while devices are still awaited.
   */
  const renderButtons = () => {
    const waitButton = (text: string) => (
      <Button key="wait" onPress={waitAgain}>
        {words(text)}
      </Button>
    );
    const goOnButton = (text: string) => (
      <Button key="on" type="primary" onPress={goOn}>
        {words(text)}
      </Button>
    );
    if (isWaiting) return isComplete ? [goOnButton('hasCompleteDev')] : undefined;
    if (!isComplete) return [waitButton('keepWaiting')];
    if (isWithoutGateway) return [goOnButton('startConfig')];
    return [waitButton('notAllDev'), goOnButton('hasAllDev')];
  };

  return (
    <Screen foot={renderButtons()}>
      {isWaiting ? (
        <RunProgress
          percent={(1 - secondsLeft / WAIT_SECONDS) * 100}
          figure={withUnit(secondsLeft, I18n.t('common.second'))}
          title={
            devices.length
              ? words('loopOnlineTip', { online: onlineCount, totalCount: devices.length })
              : words('asking')
          }
          note={words('operator')}
          needsPhone
        />
      ) : (
        <ResultNotice devices={devices} isWithoutGateway={isWithoutGateway} />
      )}
      {query.error ? <StaleNotice error={query.error} onRetry={query.refetch} /> : null}
      <ComingDevices devices={devices} isWaiting={isWaiting} isBusy={removal.isBusy} onRemove={removal.askToRemove} />
    </Screen>
  );
}
