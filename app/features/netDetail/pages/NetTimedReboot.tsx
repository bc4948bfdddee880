/*
 * Reads the restart plan of a network's devices and lets the user change and save it. The outer
 * screen reads and mounts the form, which keeps the first result as its baseline. From the form's
 * state it builds a plan on each render, and `planChanges` reduces that to what has to be sent; an
 * empty result disables the button. A failed save leaves the form open, and from then on equality
 * with the baseline no longer means that there is nothing to send.
 */
import { useState } from 'react';
import { TimeField } from '#/components/form/TimeField';
import { WeekdayPicker } from '#/components/form/WeekdayPicker';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Notice } from '#/components/screen/Notice';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { keyOfNetwork } from '#/model/readKeys';
import { momentsOf, planChanges, scheduleOf, usualMoments } from './restartPlan';
import { readTimedRestart, saveTimedRestart, type TimedRestart } from './timedRestart';

type Props = ScreenProps<'NetTimedReboot'>;

/**
 * Called with the route's key for reading, so that each opening has its own entry, and with the
 * network alone for the write.
 */
const timedRestartKey = keyOfNetwork('timedRestart');

const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('netInfo.timedReboot'),
  subtitle: params.network.networkName,
});

/** When the network's devices restart by themselves. */
export default function NetTimedReboot({ route }: Props) {
  const { network, fromNimbo } = route.params;
  useHeader(headOf(route));
  const query = useRead(timedRestartKey(network, route.key), () => readTimedRestart({ network, fromNimbo }));
  return (
    <ReadingScreen query={query} failure={I18n.t('netInfo.restartNotRead')}>
      {(timedRestart) => <PlanForm route={route} timedRestart={timedRestart} />}
    </ReadingScreen>
  );
}

/**
 * Lets the user choose the days and the time at which the network's devices restart regularly. Names the main devices
 * that this doesn't reach: those that are offline or, on site, those elsewhere in the network. `timedRestart`: the
 * settings when the screen opened. Later reads don't change the form.
 */
function PlanForm({ route, timedRestart }: { route: Props['route']; timedRestart: TimedRestart }) {
  const t = I18n.t;
  const { network, fromNimbo } = route.params;
  // Kept from the first render: a later read must not move the baseline under the user's edits.
  const [{ plan: before, isMixed, offlineDevices, otherDevices }] = useState(timedRestart);
  const [isOn, setOn] = useState(before.isOn);
  /** The days and the time. Undefined if this form can't show the devices' schedule, such as a monthly one. */
  const [moments, setMoments] = useState(() =>
    before.isOn || before.schedule ? momentsOf(before.schedule) : usualMoments,
  );
  /** Some devices may have taken what was sent, and others not. */
  const [isTried, setTried] = useState(false);
  // Without moments the schedule goes through as it was read. The user can so switch a plan off or
  // on whose schedule this form can't show, without replacing it.
  const plan = { isOn, schedule: moments ? scheduleOf(moments) : before.schedule };
  // With mixed devices or after a first try, a value equal to the baseline may still be news to
  // some device. Example: the plan was off, a save with on reached only some devices, and the user
  // switches back to off. The plan equals `before`, yet off must be sent again.
  const changes = planChanges(plan, before, isMixed || isTried);
  const save = useWrite(
    () => {
      // Set before the write starts, not when it fails, since a device may have taken the change
      // by the time an error arrives. It is never reset while the form is open.
      setTried(true);
      trackEvent(eventRecords.evTimedRebootSaveClick, fromNimbo, { network });
      // Errors are not caught here, unlike in the form for television. The callback that closes
      // the screen is for success only, so the user can correct the plan and try again.
      return saveTimedRestart({ network, fromNimbo }, changes);
    },
    timedRestartKey(network),
    () => {
      toast.success(t('common.saveConfigOk'));
      back(route);
    },
    { name: `timed restart ${network.lnid}` },
  );
  // Where the user may only look, this note takes the place of the save button, the form is
  // read-only, and going back doesn't count as dropping edits.
  const lookOnly = lookOnlyNote(network, fromNimbo);
  // Devices with different plans can be saved alike without an edit.
  const isEdited = !!Object.keys(planChanges(plan, before, isTried)).length;
  // Leaves `isMixed` out of the question whether something was edited: a user who merely opened
  // the form of differing devices has nothing to lose, though the save button is enabled for them.
  useHeader({ ...headOf(route), onBack: useWayBack(route, isEdited && !lookOnly && !save.isBusy) });
  // A plan that is on needs at least one day. One that is off may have none, and a schedule that
  // can't be shown isn't judged, as it is kept unchanged.
  const lacksDay = isOn && !!moments && !moments.days.length;
  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <Button
            type="primary"
            loading={save.isBusy}
            disabled={lacksDay || !Object.keys(changes).length}
            onPress={save.run}
          >
            {t('common.save')}
          </Button>
        )
      }
    >
      {isMixed ? <Notice text={t('netInfo.restartMixed')} /> : null}
      {offlineDevices.length ? <Notice text={t('netInfo.restartOffline', { names: listed(offlineDevices) })} /> : null}
      {otherDevices.length ? (
        <Notice tone="primary" text={t('NetInfoDetail.restartOtherPlaces', { names: listed(otherDevices) })} />
      ) : null}
      <Rows note={t('netInfo.restartEffect')}>
        <SwitchRow title={t('netInfo.restartRegularly')} value={isOn} onChange={setOn} />
        {isOn && moments ? (
          <TimeField
            label={t('netInfo.restartAt')}
            value={moments.time}
            onChange={(time) => setMoments({ ...moments, time })}
          />
        ) : null}
      </Rows>
      {isOn && moments ? (
        <Card>
          <Field label={t('netInfo.restartDays')} error={lacksDay ? t('netInfo.restartNoDay') : undefined}>
            <WeekdayPicker value={moments.days} onChange={(days) => setMoments({ ...moments, days })} />
          </Field>
        </Card>
      ) : null}
      {isOn && !moments ? (
        <Notice
          tone="primary"
          text={t('netInfo.restartUnshown')}
          action={t('netInfo.restartChoose')}
          onAction={() => setMoments(usualMoments)}
        />
      ) : null}
    </Screen>
  );
}
