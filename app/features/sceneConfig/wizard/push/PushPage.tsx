import { useEffect, useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { goBackToPage } from '#/core/helpers/goBack';
import { useIsInFront } from '#/core/inFront';
import { useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { DeviceLog } from '#/services/cloud/sceneConfig';
import { CommandSheet } from './CommandSheet';
import { DeviceCommands } from './DeviceCommands';
import type { usePush } from './usePush';

type Props = {
  network: NetworkRecord;
  push: ReturnType<typeof usePush>;
  /** The devices to show. If empty, those that are online. */
  devices: DeviceRecord[];
  /** Called when all is done, even if another screen is in front. Returns a function that opens the next page. */
  onDone: () => () => void;
  /** Opens the network's page. */
  onOpenNetwork: () => void;
  /** Called when the user presses the back arrow. */
  onLeave?: () => void;
  onRetry?: () => void;
  onCommandClosed?: (command: DeviceLog, openedAt: number) => void;
};

const words = (key: string) => I18n.t(`pageSceneSetResult.${key}`);
const goHome = () => goBackToPage(undefined, 'HomeTabs');

/** Adds the devices that only the commands mention. */
const withCommandedDevices = (devices: DeviceRecord[], commands: DeviceLog[]): DeviceRecord[] => {
  const allDevices = [...devices];
  for (const { devSn } of commands) {
    const isListed = allDevices.some(({ serialNumber }) => serialNumber === devSn);
    if (!isListed) allDevices.push({ serialNumber: devSn } as DeviceRecord);
  }
  return allDevices;
};

/** Returns what the page says once the push is over, and the button's text. */
const outcomeOf = ({ phase, isLost, failedCommands }: Props['push']) => {
  if (phase === 'done') return { title: words('setSuccess'), action: words('viewNetDetail') };
  if (isLost) return { title: words('getDeviceStateFail'), advice: words('checkNetState'), action: words('reWait') };
  if (failedCommands.length) {
    return { title: words('setFail'), advice: words('retryAdvice'), action: words('retry') };
  }
  return { title: words('setWait'), advice: words('waitAdvice'), action: words('reWait') };
};

const MAX_FIRST_COMMAND_SECONDS = 10;

/**
 * Shows how each device carries out the commands that configure it, with a countdown. When all are done, opens the next
 * page. If some have failed or the time is up, the user can repeat them or wait again.
 */
export function PushPage({ network, push, devices, onDone, onOpenNetwork, ...props }: Props) {
  const { phase, commands, secondsPassed, secondsLeft, isBusy } = push;
  const [openedCommand, setOpenedCommand] = useState<{ command: DeviceLog; openedAt: number }>();
  const devicesQuery = useRead(['pushed devices', network.lnid, devices.length], async () =>
    devices.length
      ? { success: true, deviceList: devices }
      : getDevicesList(network, true, { page: 1, status: 'ON', perPage: 1000 }),
  );

  useHeader({
    title: words('beingApplied'),
    onBack: () => {
      props.onLeave?.();
      goHome();
    },
    right: phase !== 'following' && { label: words('backToIndex'), onPress: goHome },
  });
  useBackButton(goHome);

  const latestOnDone = useRef(onDone);
  latestOnDone.current = onDone;
  const openNextPage = useRef<() => void>(undefined);
  useEffect(() => {
    if (phase === 'done') openNextPage.current = latestOnDone.current();
  }, [phase]);
  // If the user is on another screen, the next page opens when he comes back.
  const isInFront = useIsInFront();
  useEffect(() => {
    if (phase !== 'done' || !isInFront) return;
    openNextPage.current?.();
    openNextPage.current = undefined;
  }, [phase, isInFront]);

  const allDevices = withCommandedDevices(devicesQuery.data?.deviceList ?? [], commands);
  const outcome = outcomeOf(push);
  const retry = () => {
    props.onRetry?.();
    push.retry();
  };
  const button = (
    <Button type="primary" loading={isBusy} onPress={phase === 'done' ? onOpenNetwork : retry}>
      {outcome.action}
    </Button>
  );

  return (
    <Screen foot={phase === 'following' ? undefined : button}>
      {phase === 'following' ? (
        <RunProgress
          percent={(100 * secondsPassed) / (secondsPassed + secondsLeft)}
          figure={`${secondsLeft} ${I18n.t('common.second')}`}
          title={words('distributingBusinessConf')}
          note={words('waiting')}
          needsPhone
        />
      ) : (
        <ResultHeader tone={phase === 'done' ? 'success' : 'warning'} title={outcome.title} text={outcome.advice} />
      )}
      {devicesQuery.isPending ? (
        <Skeleton />
      ) : (
        allDevices.map((device) => (
          <DeviceCommands
            key={device.serialNumber}
            device={device}
            commands={commands.filter(({ devSn }) => devSn === device.serialNumber)}
            isAsking={phase === 'following' && secondsPassed < MAX_FIRST_COMMAND_SECONDS}
            onOpen={(command) => setOpenedCommand({ command, openedAt: Date.now() })}
          />
        ))
      )}
      <CommandSheet
        command={openedCommand?.command}
        onClosed={() => {
          if (openedCommand) props.onCommandClosed?.(openedCommand.command, openedCommand.openedAt);
          setOpenedCommand(undefined);
        }}
      />
    </Screen>
  );
}
