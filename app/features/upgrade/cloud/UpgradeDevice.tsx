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
type ListRow = { group: Group; device?: RecommendUpgradeDevice };
type Hour = UpgradeHourSlot & { isTomorrow: boolean };

const snOf = ({ serialNumber }: RecommendUpgradeDevice) => serialNumber;
/** In this edition, devices are told apart by model and MAC address. */
const idOf = ({ productClass, mac }: RecommendUpgradeDevice) => `${productClass} ${macText(mac ?? '')}`;

type HeadProps = { group: Group; count: number; isOpen: boolean; onToggle: () => void; onOpen: () => void };

/** Shows a model with the number of its chosen devices. A press chooses all of them or none; the arrow unfolds them. */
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

/** Lets the user choose which devices get new firmware, and begins the upgrade now or at an hour that he chooses. */
function ChooseDevices({
  route,
  devices,
  initialSns,
  onScheduled,
}: ScreenProps<'UpgradeDevice'> & {
  devices: RecommendUpgradeDevice[];
  /** The serial numbers of the devices that are chosen at first. */
  initialSns: string[];
  onScheduled: () => void;
}) {
  const { network, fromNimbo, sn } = route.params;
  const [chosenSns, setChosenSns] = useState(() => new Set(initialSns));
  const [openModels, setOpenModels] = useState(() =>
    devices.filter(({ serialNumber }) => serialNumber === sn).map(({ productClass }) => productClass),
  );
  const [schedule, setSchedule] = useState<UpgradeScheduleChoice>();
  const groups = groupDevices(devices);
  const snList = devices.map(snOf).filter((sn) => chosenSns.has(sn));

  const chooseDevices = (serialNumbers: string[]) => setChosenSns((current) => new Set([...current, ...serialNumbers]));
  const dropDevices = (serialNumbers: string[]) =>
    setChosenSns((current) => new Set([...current].filter((sn) => !serialNumbers.includes(sn))));
  const toggleModel = (model: string) =>
    setOpenModels((current) =>
      current.includes(model) ? current.filter((openModel) => openModel !== model) : [...current, model],
    );

  const { run, isBusy } = useWrite(
    (hour?: Hour) =>
      beginUpgrade(
        network,
        () => updateAllIn(network.nimboGroupId, true, hour?.hour, hour?.isTomorrow, snList),
        !!hour,
      ),
    upgradeKey(network),
    (startedUpgrade) => showUpgrade(route.params, startedUpgrade, onScheduled),
    { name: `upgrade ${network.lnid}` },
  );

  /**
   * Upgrades the chosen devices at once. With `hour`, they are upgraded at that hour, once the user has confirmed it.
   */
  const upgrade = (hour?: Hour) => {
    if (!snList.length) return toast.fail(I18n.t('deviceUpdate.snListEmptyTips'));
    const eventFields = {
      network,
      fromNimbo,
      recommendNum: devices.length,
      selectNum: snList.length,
      selectDevList: groups.map(({ productClass, deviceList }) => ({
        productClass,
        productClassNum: deviceList.length,
        procuctCLassSelect: deviceList.filter(({ serialNumber }) => chosenSns.has(serialNumber)).length,
      })),
    };
    if (!hour) {
      trackEvent(eventRecords.evClickInsUpgradeBtn, undefined, eventFields);
      return run();
    }
    const activeMomentText = `${hour.day} ${hour.content}`;
    trackEvent(eventRecords.evMakeSchedule, { day: activeMomentText, hour: hour.hour }, eventFields);
    ask({
      title: I18n.t('common.notice'),
      message: I18n.t('upgradeNet.upgradeTime', { activeMomentText }),
      buttons: [
        { text: I18n.t('upgradeNet.letmesee'), style: 'cancel' },
        { text: I18n.t('upgradeNet.confirm2Upgrade'), onPress: () => run(hour) },
      ],
    });
  };

  /** Draws a device that the user chooses or drops by a press, with the firmware that it would get. */
  const drawDevice = (device: RecommendUpgradeDevice) => {
    const { serialNumber, releaseNotes } = device;
    const version = shortVersion(device.recommendSoftwareVersion || device.targetVersion);
    const isChosen = chosenSns.has(serialNumber);
    return (
      <DeviceRow
        device={device}
        several
        chosen={isChosen}
        onPress={() => (isChosen ? dropDevices([serialNumber]) : chooseDevices([serialNumber]))}
        notes={[
          idOf(device),
          I18n.t('deviceUpdate.newVersion', { version }),
          releaseNotes && I18n.t('deviceUpdate.releaseNotes', { notes: releaseNotes }),
        ]}
      />
    );
  };
  const drawHead = (group: Group) => {
    const groupSns = group.deviceList.map(snOf);
    const count = groupSns.filter((sn) => chosenSns.has(sn)).length;
    return (
      <GroupHead
        group={group}
        count={count}
        isOpen={openModels.includes(group.productClass)}
        onToggle={() => (count ? dropDevices(groupSns) : chooseDevices(groupSns))}
        onOpen={() => toggleModel(group.productClass)}
      />
    );
  };

  const chooseHour = () => {
    trackEvent(eventRecords.evClickScheduleBtn, undefined, { network, fromNimbo });
    setSchedule(createUpgradeSchedule());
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
            ...(openModels.includes(group.productClass) ? group.deviceList.map((device) => ({ group, device })) : []),
          ] as ListRow[],
        }))}
        keyOf={({ device }) => device?.serialNumber ?? ''}
      >
        {({ group, device }) => (device ? drawDevice(device) : drawHead(group))}
      </CardList>
      {schedule ? (
        <HourSheet
          choice={schedule}
          onClose={() => setSchedule(undefined)}
          onConfirm={(slot, isTomorrow) => {
            setSchedule(undefined);
            upgrade({ ...slot, isTomorrow });
          }}
        />
      ) : null}
    </Screen>
  );
}

/**
 * Lets the user choose the devices of a network that get new firmware, and when. If an upgrade already waits for its
 * hour, shows that one instead.
 */
export default function UpgradeDevice({ route }: ScreenProps<'UpgradeDevice'>) {
  const { network, deviceList = [], isScheduleJob, sn } = route.params;
  useHeader({ title: I18n.t('toolkit.networkUpgrade'), subtitle: network.networkName });
  /** The devices that can be upgraded, and which are chosen at first. Undefined while an upgrade waits. */
  const [selection, setSelection] = useState(() => {
    if (isScheduleJob) return undefined;
    const chosenDevices = sn ? deviceList.filter(({ serialNumber }) => serialNumber === sn) : deviceList;
    return { devices: deviceList, initialSns: chosenDevices.map(snOf) };
  });
  return selection ? (
    <ChooseDevices {...selection} route={route} onScheduled={() => setSelection(undefined)} />
  ) : (
    <ScheduledUpgrade
      route={route}
      begin={(snList) => beginUpgrade(network, () => updateAllIn(network.nimboGroupId, true, -1, false, snList))}
      onCalledOff={(devices, plannedSns) =>
        // Another user may have called it off: then nothing is planned any more.
        setSelection({ devices, initialSns: plannedSns.length ? plannedSns : devices.map(snOf) })
      }
      idOf={idOf}
    />
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
  more: { flexDirection: 'row', alignItems: 'center', minHeight: 44 },
  count: { ...type.text, color: Colors.text2 },
});
