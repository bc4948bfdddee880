import dayjs from 'dayjs';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Empty } from '#/components/screen/Empty';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { DatePicker } from '#/platform/datePicker';
import { getPhoneTimeZone } from '#/platform/phone';
import { shortVersion } from '../versionLabel';
import { beginUpgrade, showUpgrade } from './beginUpgrade';
import { CardList } from './CardList';
import type { RecommendUpgradeDevice, UpgradeHourSlot } from './cloudUpgradeApi';
import { createUpgradeSchedule, updateAllIn } from './cloudUpgradeApiIntl';
import { groupCards } from './groups';
import { HourSlots } from './HourSlots';
import { LastFailure } from './LastFailure';
import { ScheduledUpgrade } from './ScheduledUpgrade';
import { upgradeKey } from './useInstallation';

type ScheduleProps = { zone: string; onClose: () => void; onConfirm: (slot: UpgradeHourSlot) => void };

/**
 * A sheet on which the user chooses the day and the hour of an upgrade, by the clocks of the network's time zone. At
 * first today is chosen if it still has a recommended hour, otherwise tomorrow.
 */
function ScheduleSheet({ zone, onClose, onConfirm }: ScheduleProps) {
  const [current] = useState(() => formatTimezoneTime(Date.now(), zone, 'text'));
  const today = current.slice(0, 10);
  const hasGoodHourToday = createUpgradeSchedule(current).today.some(({ luck }) => luck === 'good');
  const [day, setDay] = useState(hasGoodHourToday ? today : dayjs(today).add(1, 'day').format('YYYY-MM-DD'));
  const choice = day === today ? createUpgradeSchedule(current) : createUpgradeSchedule(current, day);
  const [hour, setHour] = useState<number>();
  const [isCalendarOpen, openCalendar] = useState(false);
  const chosenSlot = choice.today.find((slot) => slot.hour === (hour ?? choice.bestHour));
  return (
    <ModalSheet
      isOpen
      position="bottom"
      onDismiss={onClose}
      label={I18n.t('upgradeNet.reserveUpgrade')}
      style={styles.panel}
    >
      <SheetHead title={I18n.t('upgradeNet.reserveUpgrade')} onClose={onClose} />
      <ScrollView contentContainerStyle={styles.hours}>
        <Text style={type.text}>{I18n.t('upgradeNet.upgradeTimeTip', { zone })}</Text>
        <Rows>
          <Row title={I18n.t('common.selectTime')} value={day} onPress={() => openCalendar(true)} />
        </Rows>
        <HourSlots slots={choice.today} chosen={chosenSlot} onChoose={(slot) => setHour(slot.hour)} />
      </ScrollView>
      <View style={styles.answers}>
        <Button onPress={onClose} style={styles.answer}>
          {I18n.t('common.cancel')}
        </Button>
        <Button
          type="primary"
          disabled={!chosenSlot}
          onPress={() => chosenSlot && onConfirm(chosenSlot)}
          style={styles.answer}
        >
          {I18n.t('common.confirm')}
        </Button>
      </View>
      <DatePicker
        visible={isCalendarOpen}
        mode="date"
        value={dayjs(day).toDate()}
        minimumDate={dayjs(today).toDate()}
        title={I18n.t('common.selectTime')}
        confirmText={I18n.t('common.confirm')}
        cancelText={I18n.t('common.cancel')}
        onCancel={() => openCalendar(false)}
        onConfirm={(date) => {
          openCalendar(false);
          setHour(undefined);
          setDay(dayjs(date).format('YYYY-MM-DD'));
        }}
      />
    </ModalSheet>
  );
}

type UpgradeAllProps = ScreenProps<'UpgradeDevice'> & { devices: RecommendUpgradeDevice[]; onScheduled: () => void };

/**
 * Lists the devices for which the cloud recommends new firmware. They are upgraded all together: now, or at an hour
 * that the user chooses.
 */
function UpgradeAll({ route, devices, onScheduled }: UpgradeAllProps) {
  const { network, fromNimbo } = route.params;
  const zone = network.timezone || getPhoneTimeZone();
  const [isScheduleOpen, openSchedule] = useState(false);
  const { run, isBusy } = useWrite(
    (slot?: UpgradeHourSlot) =>
      beginUpgrade(network, () => updateAllIn(network.nimboGroupId, true, slot?.hour, slot?.day, zone), !!slot),
    upgradeKey(network),
    (startedUpgrade) => showUpgrade(route.params, startedUpgrade, onScheduled),
    { name: `upgrade ${network.lnid}` },
  );
  const count = devices.length;
  return (
    <Screen
      scroll={false}
      foot={
        lookOnlyNote(network) ?? [
          <Button key="later" disabled={isBusy} onPress={() => openSchedule(true)}>
            {I18n.t('upgradeNet.reserveUpgrade')}
          </Button>,
          <Button key="now" type="primary" loading={isBusy} onPress={() => run()}>
            {I18n.t('upgradeNet.upgradeIm')}
          </Button>,
        ]
      }
    >
      <CardList
        above={
          <>
            <LastFailure {...{ network, fromNimbo }} />
            <Empty
              icon="shengji_new"
              title={I18n.t(count === 1 ? 'upgradeNet.findDeviceNum' : 'upgradeNet.findDeviceNumMulti', { num: count })}
              text={I18n.t('deviceUpdate.needToUpgradeTips')}
            />
          </>
        }
        cards={groupCards(devices)}
        keyOf={({ serialNumber }) => serialNumber}
      >
        {(device) => (
          <DeviceRow
            device={device}
            notes={[
              device.serialNumber,
              I18n.t('deviceUpdate.newVersion', {
                version: shortVersion(device.recommendSoftwareVersion || device.targetVersion),
              }),
            ]}
          />
        )}
      </CardList>
      {isScheduleOpen ? (
        <ScheduleSheet
          zone={zone}
          onClose={() => openSchedule(false)}
          onConfirm={(slot) => {
            openSchedule(false);
            run(slot);
          }}
        />
      ) : null}
    </Screen>
  );
}

/**
 * Lets the user upgrade all devices of a network, now or later, in the international edition. If an upgrade already
 * waits for its hour, shows that one instead.
 */
export default function UpgradeDeviceIntl({ route }: ScreenProps<'UpgradeDevice'>) {
  const { network, deviceList = [], isScheduleJob } = route.params;
  useHeader({ title: I18n.t('upgradeNet.onkeyUpgrade'), subtitle: network.networkName });
  const [devices, setDevices] = useState(isScheduleJob ? undefined : deviceList);
  return devices ? (
    <UpgradeAll route={route} devices={devices} onScheduled={() => setDevices(undefined)} />
  ) : (
    <ScheduledUpgrade
      route={route}
      begin={() => beginUpgrade(network, () => updateAllIn(network.nimboGroupId))}
      onCalledOff={setDevices}
      idOf={({ serialNumber }) => serialNumber}
    />
  );
}

const styles = StyleSheet.create({
  panel: { maxHeight: '90%' },
  hours: { padding: space.l, paddingTop: 0, gap: space.l },
  answers: { flexDirection: 'row', gap: space.m, padding: space.l },
  answer: { flex: 1 },
});
