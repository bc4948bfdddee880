import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { TimeField } from '#/components/form/TimeField';
import { WeekdayPicker } from '#/components/form/WeekdayPicker';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { clientName } from '#/core/helpers/staInfo';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { clockAt, clockTime, isAclSystemTime, newRule, timesOf, today } from '#/model/clients/aclRules';
import { zoneOf } from '#/model/clients/routerZone';
import { saveRules } from '#/model/clients/saveRules';
import { aclKey } from '#/model/readKeys';

const TWO_HOURS_MS = 7200000;

/**
 * Lets the user set on which days and at what time a client may not use the Internet, or delete that rule. Rules for
 * whole groups of days, such as the weekend, and those that the form can't show can only be deleted.
 */
export default function AclRule({ route }: ScreenProps<'AclRule'>) {
  const t = I18n.t;
  const { network, fromNimbo, staInfo, ruleInfo, loadData, proposal } = route.params;
  // The rule's times don't fit into one start and end.
  const hasOtherTimes = !!ruleInfo && !ruleInfo.showStartTime;
  const isFixed = hasOtherTimes || (!!ruleInfo && isAclSystemTime(ruleInfo));
  // All attempts use one name: the first may have arrived although its answer was lost.
  const [firstRule] = useState(() => newRule({ mac: staInfo.mac, type: ruleInfo?.type ?? 'cycle' }));
  const [now] = useState(() => clockAt(zoneOf(network)));
  const [days, setDays] = useState(ruleInfo?.selectWeekDay ?? proposal?.days ?? [today(now)]);
  const [start, setStart] = useState(ruleInfo?.showStartTime ?? proposal?.start ?? clockTime(now));
  const [end, setEnd] = useState(ruleInfo?.showEndTime ?? proposal?.end ?? clockTime(now.getTime() + TWO_HOURS_MS));
  const form = JSON.stringify([[...days].sort(), start, end]);
  const [firstForm] = useState(form);
  const [isChecked, setChecked] = useState(false);
  const daysError = isChecked && !days.length ? t('accessControl.selectTime') : undefined;
  const timeError = isChecked && start === end ? t('accessControl.selectTimeErrTip') : undefined;

  const [earlierSave] = useState({});
  /** Saves the rule as the form says, or deletes it if `isRemoved` is true. */
  const write = useWrite(
    async (isRemoved: boolean) => {
      const editedRule = isRemoved ? undefined : { ...firstRule, time: timesOf(days, start, end) };
      await saveRules({ network, fromNimbo, removedRule: ruleInfo, newRule: editedRule, earlierSave });
      // The list shows a new rule at once. For others it is read again.
      loadData?.(ruleInfo ? undefined : editedRule);
    },
    aclKey(network),
    () => {
      toast.success(t('accessControl.setSuccess'));
      back(route);
    },
  );
  const lookOnly = lookOnlyNote(network);
  useHeader({
    title: t(ruleInfo ? 'accessControl.editTime' : 'accessControl.addTime'),
    subtitle: clientName(staInfo, fromNimbo),
    onBack: useWayBack(route, form !== firstForm && !lookOnly && !write.isBusy),
  });
  const save = () => {
    setChecked(true);
    if (days.length && start !== end) write.run(false);
  };
  const remove = () =>
    ask({
      title: t('common.notice'),
      message: t('accessControl.delRuleTip'),
      buttons: [{ text: t('common.cancel') }, { text: t('common.delete'), onPress: () => write.run(true) }],
    });

  const buttons = [
    ruleInfo ? (
      <Button key="delete" type="danger" disabled={write.isBusy} onPress={remove}>
        {t('common.delete')}
      </Button>
    ) : null,
    isFixed ? null : (
      <Button key="save" type="primary" loading={write.isBusy} onPress={save}>
        {t('common.save')}
      </Button>
    ),
  ].filter((button) => button !== null);
  return (
    <Screen isLocked={write.isBusy} isReadOnly={!!lookOnly} foot={lookOnly ?? buttons}>
      {isFixed ? null : (
        <Card>
          <Field label={t('accessControl.repeat')} error={daysError}>
            <WeekdayPicker value={days} onChange={setDays} />
          </Field>
        </Card>
      )}
      <Rows
        title={clockNote('project', zoneOf(network))}
        note={timeError ? undefined : t('accessControl.accessControlTip')}
      >
        {isFixed ? (
          <Row title={t('accessControl.repeat')} value={ruleInfo?.showWeekday ?? t('accessControl.otherTimes')} />
        ) : null}
        {hasOtherTimes ? null : (
          <>
            <TimeField label={t('accessControl.startTime')} value={start} onChange={setStart} fixed={isFixed} />
            <TimeField
              label={t('accessControl.endTime')}
              value={end}
              onChange={setEnd}
              isNextDay={start > end}
              fixed={isFixed}
            />
          </>
        )}
      </Rows>
      {timeError ? (
        <Text role="alert" style={styles.error}>
          {timeError}
        </Text>
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({ error: { ...type.note, color: Colors.danger5 } });
