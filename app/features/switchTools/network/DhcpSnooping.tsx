import { Fragment, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Switch } from '#/components/kit/Switch';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { getImage } from '#/components/picture/getImage';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { FunctionIntroBlock } from '#/components/switch/FunctionIntroBlock';
import { type ShownSlot, SwitchPortPicker } from '#/components/switch/PortPickers';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogMaint } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { switchGuardsKey } from '#/model/readKeys';
import type { ShownPlace, ShownPort } from '#/model/switch/panelRows';
import { isSetMediaType } from '#/model/switch/portRules';
import { isPort, type PanelSocket } from '#/services/switch/SwitchPort';
import { changeEachSwitch } from './listedSwitch';
import {
  afterFailure,
  chosenPorts,
  findSnoopSwitches,
  portsIn,
  readSnoopSwitch,
  type SnoopSwitch,
  type TrustEdits,
  trustedPorts,
  withPorts,
  writeSnooping,
} from './snooping';
import { switchRows } from './switchRows';
import { useLeaveWhenCanceled } from './useLeaveWhenCanceled';

const marked = (panel: ShownSlot[], chosen: number[]): ShownSlot[] => {
  const mark = (socket: ShownPlace): ShownPlace => {
    if (!isPort(socket as PanelSocket)) return socket;
    const port = socket as ShownPort;
    return { ...port, isCheck: chosen.includes(port.port) };
  };
  return panel.map((slot) => ({ ...slot, data: slot.data.map((row) => row.map(mark)) }));
};

/** Lets DHCP servers answer only from ports that are trusted, so that a foreign router can't give addresses. */
export default function DhcpSnooping({ route }: ScreenProps<'DhcpSnooping'>) {
  const t = I18n.t;
  const { network, fromNimbo, isNewSwitchSnList, isShowPort = true, openDevice, checkDhcpOpenStatus } = route.params;
  const site = { network, fromNimbo, isNewSwitchSnList };
  const key = ['snooping', network.lnid, `${fromNimbo}`];
  const rows = switchRows<SnoopSwitch>(key);
  const look = (device: SnoopSwitch['device']) => readSnoopSwitch(site, device, isShowPort);
  const query = useRead(key, async (signal) => rows.readAll(site, await findSnoopSwitches(site), look, signal));
  const switches = query.data ?? [];
  const ready = switches.filter(({ state }) => state);
  const isOn = ready.some(({ state }) => state?.enable);
  /** Until all switches are read, it can't be called off. */
  const isUnknown = !isOn && switches.some(({ isUnread }) => isUnread);
  const isRead = !!query.data && !query.isFetching && !query.isError;
  useLeaveWhenCanceled(query, route);

  const report = useRef(() => {});
  report.current = () =>
    checkDhcpOpenStatus?.(
      isOn,
      ready.map(({ device, state }) => ({ ...device, isEnableDhcp: !!state?.enable })),
    );
  const reported = ready.map(({ serialNumber, state }) => `${serialNumber}${state?.enable}`).join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the opener hears of what has changed, and of nothing unread
  useEffect(() => {
    if (isRead) report.current();
  }, [isRead, reported]);

  const [edits, setEdits] = useState<Record<string, TrustEdits>>({});
  const chosenIn = (device: SnoopSwitch) => chosenPorts(device, fromNimbo, edits[device.serialNumber]);
  const isEdited = (device: SnoopSwitch) => {
    const before = trustedPorts(device, fromNimbo);
    const current = chosenIn(device);
    return current.length !== before.length || current.some((port) => !before.includes(port));
  };
  /** Switches to turn on as soon as a port is chosen, because their uplink isn't known. */
  const [waiting, setWaiting] = useState<string[]>([]);
  const isOpen = (device: SnoopSwitch) => !!device.state?.enable || waiting.includes(device.serialNumber);
  const press = (device: SnoopSwitch, port: ShownPort) => {
    const media = isSetMediaType(port, t('switch.switchPortEnableSnoopingTips'));
    if (!media.success) return toast.showCenterTips(media.msg);
    if (port.uplink) return toast.showCenterTips(t('NetDevDhcpSnooping.uplinkTrusted'));
    const group = Number(port.aggregate_port || -1);
    const members = portsIn(device).filter((otherPort) => Number(otherPort.aggregate_port || -1) === group);
    const meant = (group > 0 ? members : [port]).map((otherPort) => otherPort.port);
    const isMeant = !chosenIn(device).includes(port.port);
    const trusted = trustedPorts(device, fromNimbo);
    // A port that is back in its old state is no change.
    const next = meant.map((number) => [number, trusted.includes(number) === isMeant ? undefined : isMeant]);
    setEdits({ ...edits, [device.serialNumber]: { ...edits[device.serialNumber], ...Object.fromEntries(next) } });
  };

  const write = useWrite(
    async (targets: SnoopSwitch[], enable: boolean) => {
      trackEvent(eventRecords.evClickSaveDhcpSnooping, {}, { network, fromNimbo });
      const { toolBox } = userLogData;
      userLogMaint(toolBox, toolBox.DHCPSnoopingFinish, network.nimboGroupId, network.lnid);
      const done: string[] = [];
      const undecided: string[] = [];
      await changeEachSwitch(site, targets, async (target) => {
        const { serialNumber } = target;
        try {
          const device = enable ? await withPorts(site, target) : target;
          const chosen = chosenIn(device);
          const isWritten = !enable || chosen.length > 0;
          rows.put(isWritten ? await writeSnooping(site, device, enable, chosen) : device);
          (isWritten ? done : undecided).push(serialNumber);
        } catch (error) {
          rows.put(afterFailure(target, error as Error));
        }
      });
      if (done.length === targets.length) trackEvent(eventRecords.evSavedDhcpSnoopingSucc, {}, { network, fromNimbo });
      return { done, undecided, count: targets.length };
    },
    switchGuardsKey(network),
    ({ done, undecided, count }) => {
      setEdits((current) =>
        Object.fromEntries(Object.entries(current).filter(([serialNumber]) => !done.includes(serialNumber))),
      );
      setWaiting((current) => [...current.filter((serialNumber) => !done.includes(serialNumber)), ...undecided]);
      if (undecided.length === count) return;
      const outcome = done.length === count ? 'allConfigSuccess' : done.length ? 'partConfigSuccess' : 'configFailed';
      toast.showCenterTips(t(`NetDevDhcpSnooping.${outcome}`));
    },
    { name: `snooping ${network.lnid}` },
  );
  const retrying = useWrite(async (device: SnoopSwitch) => {
    const nextDevice = await look(device.device);
    rows.put(nextDevice.state ? nextDevice : afterFailure(device, new Error(nextDevice.errorMsg)));
  }, []);
  const isBusy = write.isBusy || retrying.isBusy;
  const lookOnly = lookOnlyNote(network, fromNimbo);
  const isLocked = isBusy || !!lookOnly;
  const changed = ready.filter((device) => isOpen(device) && isEdited(device));
  useHeader({
    title: t('NetDevDhcpSnooping.title'),
    subtitle: network.networkName,
    onBack: useWayBack(route, !!changed.length && !isLocked),
  });
  const turn = (targets: SnoopSwitch[], enable: boolean) => {
    if (!enable) setWaiting(waiting.filter((name) => targets.every((device) => device.serialNumber !== name)));
    const meant = targets.filter(({ state }) => state?.enable !== enable);
    if (meant.length) write.run(meant, enable);
  };

  const noteOf = ({ isOnline, isSupported, errorMsg }: SnoopSwitch) =>
    isOnline ? (isSupported ? errorMsg : t('NetDevDhcpSnooping.devVersionUnsupport')) : undefined;
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      foot={
        lookOnly ??
        (changed.length ? (
          <Button type="primary" loading={write.isBusy} onPress={() => write.run(changed, true)}>
            {t('common.save')}
          </Button>
        ) : undefined)
      }
    >
      <Reading
        query={query}
        failure={t('NetDevDhcpSnooping.notRead')}
        isEmpty={(foundDevices) => !foundDevices.length && isRead}
        empty={
          <Empty
            icon="switch_new"
            title={t('scene.dhcpSnoopingNoSwitch')}
            action={t('NetDevDhcpSnooping.openDevice')}
            onAction={openDevice}
          />
        }
      >
        {() => (
          <>
            <Card>
              <FunctionIntroBlock
                extendText={{ valueArr: [t(`NetDevDhcpSnooping.${isShowPort ? 'noticePort1' : 'noticeSnooping'}`)] }}
                sourceImg={isShowPort ? getImage(t('imgPath.NetDevDhcpSnooping_DhcpSnooping_dhcpTips')) : undefined}
              />
            </Card>
            <Rows>
              {isUnknown ? (
                <Row title={t('NetDevDhcpSnooping.all')} value={t('common.unknow')} />
              ) : (
                <SwitchRow
                  title={t('NetDevDhcpSnooping.all')}
                  value={isOn}
                  loading={write.isBusy}
                  disabled={!ready.length || !isRead || !!lookOnly}
                  onChange={(enable) => turn(ready, enable)}
                />
              )}
            </Rows>
            <Rows>
              {switches.map((device) => (
                <Fragment key={device.serialNumber}>
                  <DeviceRow
                    device={device.device}
                    notes={[device.serialNumber, noteOf(device)]}
                    control={
                      device.isUnread ? (
                        <Button size="middle" disabled={isBusy} onPress={() => retrying.run(device)}>
                          {t('NetDevLoopSwitch.retrieve')}
                        </Button>
                      ) : device.state ? (
                        <Switch
                          value={isOpen(device)}
                          disabled={isLocked}
                          onChange={(enable) => turn([device], enable)}
                        />
                      ) : undefined
                    }
                  />
                  {isShowPort && isOpen(device) ? (
                    <SwitchPortPicker
                      style={styles.ports}
                      slots={marked(device.panel, chosenIn(device))}
                      selAlias={isLocked ? undefined : (port) => press(device, port)}
                      titleText={t('NetDevDhcpSnooping.plsChooseTrustPort')}
                      fromNimbo={fromNimbo}
                    />
                  ) : null}
                  {isOpen(device) && !device.state?.trustPorts.length ? (
                    <View style={styles.warning}>
                      <Notice tone="warning" text={t('NetDevDhcpSnooping.noTrusted')} />
                    </View>
                  ) : null}
                </Fragment>
              ))}
            </Rows>
            {isRead ? null : <Skeleton />}
            {write.isBusy ? <Text style={type.note}>{t('NetDevDhcpSnooping.setConfig')}</Text> : null}
          </>
        )}
      </Reading>
    </Screen>
  );
}

const styles = StyleSheet.create({
  // Within the card of the switch.
  ports: { paddingTop: 0, boxShadow: 'none' },
  warning: { paddingHorizontal: space.l, paddingBottom: space.l },
});
