import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { goBackToPage } from '#/core/helpers/goBack';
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

/** Adds devices that only the commands mention. */
const withOthers = (devices: DeviceRecord[], commands: DeviceLog[]): DeviceRecord[] => {
  const known = new Set(devices.map(({ serialNumber }) => serialNumber));
  const others = [...new Set(commands.map(({ devSn }) => devSn))].filter((sn) => !known.has(sn));
  const unknown = others.map((serialNumber) => ({ serialNumber }) as DeviceRecord);
  return [...devices, ...unknown];
};

const MAX_FIRST_COMMAND_SECONDS = 10;

/** Shows how each device applies a configuration. */
export function PushPage({ network, push, devices, onDone, onOpenNetwork, ...props }: Props) {
  const { phase, commands, passed, left, isLost, failed, again, isBusy } = push;
  const [opened, setOpened] = useState<{ command: DeviceLog; at: number }>();
  const online = useRead(['pushed devices', network.lnid, devices.length], async () =>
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

  const latest = useRef(onDone);
  latest.current = onDone;
  const next = useRef<() => void>(undefined);
  useEffect(() => {
    if (phase === 'done') next.current = latest.current();
  }, [phase]);
  // If the user is on another screen, the next page opens when he comes back.
  const isInFront = useIsFocused();
  useEffect(() => {
    if (phase !== 'done' || !isInFront) return;
    next.current?.();
    next.current = undefined;
  }, [phase, isInFront]);

  const end = {
    done: { text: words('setSuccess'), advice: undefined, action: words('viewNetDetail') },
    lost: { text: words('getDeviceStateFail'), advice: words('checkNetState'), action: words('reWait') },
    failed: { text: words('setFail'), advice: words('retryAdvice'), action: words('retry') },
    waiting: { text: words('setWait'), advice: words('waitAdvice'), action: words('reWait') },
  }[phase === 'done' ? 'done' : isLost ? 'lost' : failed.length ? 'failed' : 'waiting'];
  const retry = () => {
    props.onRetry?.();
    again();
  };
  const button = (
    <Button type="primary" loading={isBusy} onPress={phase === 'done' ? onOpenNetwork : retry}>
      {end.action}
    </Button>
  );

  return (
    <Screen foot={phase === 'following' ? undefined : button}>
      {phase === 'following' ? (
        <RunProgress
          percent={(100 * passed) / (passed + left)}
          figure={`${left} ${I18n.t('common.second')}`}
          title={words('distributingBusinessConf')}
          note={words('waiting')}
          goesOn={false}
        />
      ) : (
        <ResultHeader tone={phase === 'done' ? 'success' : 'warning'} title={end.text} text={end.advice} />
      )}
      {withOthers(online.data?.deviceList ?? [], commands).map((device) => (
        <DeviceCommands
          key={device.serialNumber}
          device={device}
          commands={commands.filter(({ devSn }) => devSn === device.serialNumber)}
          isAsking={phase === 'following' && passed < MAX_FIRST_COMMAND_SECONDS}
          onOpen={(command) => setOpened({ command, at: Date.now() })}
        />
      ))}
      <CommandSheet
        command={opened?.command}
        onClosed={() => {
          if (opened) props.onCommandClosed?.(opened.command, opened.at);
          setOpened(undefined);
        }}
      />
    </Screen>
  );
}
