import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Row } from '#/components/screen/Row';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { shortVersion } from '../versionLabel';
import { beginUpgrade, showUpgrade } from './beginUpgrade';
import { CardList } from './CardList';
import {
  createUpgradeSchedule,
  dayOf,
  type RecommendUpgradeDevice,
  type UpgradeHourSlot,
  type UpgradeScheduleChoice,
  updateAllIn,
} from './cloudUpgradeApi';
import { groupDevices, groupTitle, type UpgradeProductGroup } from './groups';
import { HourSheet } from './HourSheet';
import { LastFailure } from './LastFailure';
import { ScheduledUpgrade } from './ScheduledUpgrade';
import { upgradeKey } from './useInstallation';

type Group = UpgradeProductGroup<RecommendUpgradeDevice>;
/** A group's head, or one of its devices. */
type Line = { group: Group; device?: RecommendUpgradeDevice };
type Hour = UpgradeHourSlot & { isTomorrow: boolean };

const snOf = ({ serialNumber }: RecommendUpgradeDevice) => serialNumber;

type HeadProps = { group: Group; count: number; isOpen: boolean; onToggle: () => void; onOpen: () => void };

const GroupHead = ({ group, count, isOpen, onToggle, onOpen }: HeadProps) => (
  <Row
    title={groupTitle(group)}
    several
    chosen={count > 0}
    onPress={onToggle}
    control={
      <Press
        aria-expanded={isOpen}
        aria-label={I18n.t('deviceUpdate.showDevices', { name: group.productClass })}
        onPress={onOpen}
        style={styles.more}
      >
        <Text style={styles.count}>{I18n.t('deviceUpdate.selectedOf', { count, all: group.deviceList.length })}</Text>
        <Iconfont name={isOpen ? 'shang' : 'xia'} color={Colors.text3} />
      </Press>
    }
  />
);

/** Lets the user choose which devices get new firmware, and when. */
function ChooseDevices({
  route,
  devices,
  first,
  onScheduled,
}: ScreenProps<'UpgradeDevice'> & {
  devices: RecommendUpgradeDevice[];
  /** The serial numbers that are chosen at first. */
  first: string[];
  onScheduled: () => void;
}) {
  const { network, fromNimbo, sn } = route.params;
  const [chosen, setChosen] = useState(() => new Set(first));
  const [opened, setOpened] = useState(() =>
    devices.filter(({ serialNumber }) => serialNumber === sn).map(({ productClass }) => productClass),
  );
  const [choice, setChoice] = useState<UpgradeScheduleChoice>();
  const groups = groupDevices(devices);
  const snList = devices.map(snOf).filter((sn) => chosen.has(sn));

  const mark = (list: string[], isChosen: boolean) =>
    setChosen((before) => {
      const after = new Set(before);
      for (const sn of list) isChosen ? after.add(sn) : after.delete(sn);
      return after;
    });

  const { run, isBusy } = useWrite(
    (hour?: Hour) => {
      const startTime = hour && dayOf(hour.isTomorrow).hour(hour.hour).valueOf();
      return beginUpgrade(network, { startTime, snList }, () =>
        updateAllIn(network.nimboGroupId, true, hour?.hour, hour?.isTomorrow, snList),
      );
    },
    upgradeKey(network),
    (begun) => showUpgrade(route.params, begun, onScheduled),
    { name: `upgrade ${network.lnid}` },
  );

  const upgrade = (hour?: Hour) => {
    if (!snList.length) return toast.fail(I18n.t('deviceUpdate.snListEmptyTips'));
    const selected = {
      network,
      fromNimbo,
      recommendNum: devices.length,
      selectNum: snList.length,
      selectDevList: groups.map(({ productClass, deviceList }) => ({
        productClass,
        productClassNum: deviceList.length,
        procuctCLassSelect: deviceList.filter(({ serialNumber }) => chosen.has(serialNumber)).length,
      })),
    };
    if (!hour) {
      trackEvent(eventRecords.evClickInsUpgradeBtn, undefined, selected);
      return run();
    }
    const activeMomentText = `${hour.day} ${hour.content}`;
    trackEvent(eventRecords.evMakeSchedule, { day: activeMomentText, hour: hour.hour }, selected);
    ask({
      title: I18n.t('common.notice'),
      message: I18n.t('upgradeNet.upgradeTime', { activeMomentText }),
      buttons: [
        { text: I18n.t('upgradeNet.letmesee'), style: 'cancel' },
        { text: I18n.t('upgradeNet.confirm2Upgrade'), onPress: () => run(hour) },
      ],
    });
  };

  const chooseHour = () => {
    trackEvent(eventRecords.evClickScheduleBtn, undefined, { network, fromNimbo });
    setChoice(createUpgradeSchedule());
  };

  return (
    <Screen
      scroll={false}
      isLocked={isBusy}
      foot={
        lookOnlyNote(network) ?? [
          <Button key="later" disabled={isBusy} onPress={chooseHour}>
            {I18n.t('deviceUpdate.scheduleTitle')}
          </Button>,
          <Button key="now" type="primary" loading={isBusy} onPress={() => upgrade()}>
            {I18n.t('upgradeNet.upgradeIm')}
          </Button>,
        ]
      }
    >
      <CardList
        above={
          <>
            <LastFailure {...{ network, fromNimbo }} />
            <Card>
              <View style={styles.head}>
                <IconTile name="shengji_new" round />
                <View style={styles.words}>
                  <Text role="heading" style={type.name}>
                    {I18n.t('deviceUpdate.allSelectDevice', { num: snList.length })}
                  </Text>
                  <Text style={type.note}>{I18n.t('deviceUpdate.needToUpgradeTips')}</Text>
                </View>
              </View>
            </Card>
          </>
        }
        cards={groups.map((group) => ({
          key: group.productClass,
          rows: [
            { group },
            ...(opened.includes(group.productClass) ? group.deviceList.map((device) => ({ group, device })) : []),
          ] as Line[],
        }))}
        keyOf={({ device }) => device?.serialNumber ?? ''}
      >
        {({ group, device }) => {
          if (device) {
            const { serialNumber, productClass, mac, releaseNotes } = device;
            const version = shortVersion(device.recommendSoftwareVersion || device.targetVersion);
            return (
              <DeviceRow
                device={device}
                several
                chosen={chosen.has(serialNumber)}
                onPress={() => mark([serialNumber], !chosen.has(serialNumber))}
                notes={[
                  `${productClass} ${macText(mac ?? '')}`,
                  I18n.t('deviceUpdate.newVersion', { version }),
                  releaseNotes && I18n.t('deviceUpdate.releaseNotes', { notes: releaseNotes }),
                ]}
              />
            );
          }
          const groupSns = group.deviceList.map(snOf);
          const count = groupSns.filter((sn) => chosen.has(sn)).length;
          const { productClass } = group;
          const isOpen = opened.includes(productClass);
          return (
            <GroupHead
              {...{ group, count, isOpen }}
              onToggle={() => mark(groupSns, !count)}
              onOpen={() =>
                setOpened(isOpen ? opened.filter((one) => one !== productClass) : [...opened, productClass])
              }
            />
          );
        }}
      </CardList>
      {choice ? (
        <HourSheet
          choice={choice}
          onClose={() => setChoice(undefined)}
          onConfirm={(slot, isTomorrow) => {
            setChoice(undefined);
            upgrade({ ...slot, isTomorrow });
          }}
        />
      ) : null}
    </Screen>
  );
}

/** The upgrade of a network before it begins: its devices are chosen, or it waits for its hour. */
export default function UpgradeDevice({ route }: ScreenProps<'UpgradeDevice'>) {
  const { network, deviceList = [], isScheduleJob, sn } = route.params;
  useHeader({ title: I18n.t('toolkit.networkUpgrade'), subtitle: network.networkName });
  const [free, setFree] = useState(() => {
    const all = deviceList.map(snOf);
    return isScheduleJob ? undefined : { devices: deviceList, first: sn ? all.filter((one) => one === sn) : all };
  });
  return free ? (
    <ChooseDevices {...free} route={route} onScheduled={() => setFree(undefined)} />
  ) : (
    <ScheduledUpgrade
      route={route}
      begin={(snList) =>
        beginUpgrade(network, { snList }, () => updateAllIn(network.nimboGroupId, true, -1, false, snList))
      }
      onFree={(devices, first) => setFree({ devices, first })}
    />
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
  more: { flexDirection: 'row', alignItems: 'center', minHeight: 44 },
  count: { ...type.text, color: Colors.text2 },
});
