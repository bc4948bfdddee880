import { useState } from 'react';
import { TimeField } from '#/components/form/TimeField';
import { ActionSheet } from '#/components/kit/ActionSheet';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { LockContext } from '#/components/screen/fieldContext';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { formatDateTime } from '#/core/helpers/format';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { DatePicker } from '#/platform/datePicker';
import type { ScheduleTypeEntry } from '../eventCalls';
import { zoneCaption } from '../eventTimes';
import { kindName } from '../kinds';
import type { EventForm, Faults } from './eventForm';

type Props = {
  form: EventForm;
  onChange: (changes: Partial<EventForm>) => void;
  faults: Faults;
  kinds: ScheduleTypeEntry[];
  isKit?: boolean;
  mayPublish: boolean;
  /** Visitors have checked in already, so the kind can't be changed. */
  isVisited?: boolean;
};

/**
 * The fields of an event: what it is about, when it takes place, its kind, and whether it is a public online meeting.
 * Once it has had visitors, its kind can't be changed.
 */
export function EventFields({ form, onChange, faults, kinds, isKit, mayPublish, isVisited }: Props) {
  const t = I18n.t;
  const [isPickingDate, setPickingDate] = useState(false);
  const errorOf = (name: keyof Faults) => {
    const key = faults[name];
    return key && t(key);
  };
  const chooseKind = () => {
    if (isVisited) return toast.showCenterTips(t('Workshop.typeError'));
    ActionSheet.showActionSheetWithOptions(
      {
        title: t('Workshop.kind'),
        options: [...kinds.map(({ name }) => name), t('Common.Cancel')],
        cancelButtonIndex: kinds.length,
      },
      (index) => kinds[index] && onChange({ activityType: kinds[index].type }),
    );
  };
  return (
    <>
      <Card>
        <Field label={t('Workshop.theme')} required error={errorOf('theme')}>
          <Input value={form.theme} onChangeText={(theme) => onChange({ theme })} />
        </Field>
        {isKit ? null : (
          <Field label={t('Workshop.description')} required error={errorOf('description')}>
            <Input multiline value={form.description} onChangeText={(description) => onChange({ description })} />
          </Field>
        )}
      </Card>
      <Rows note={sentences(isKit && t('Workshop.kitHasNoEnd'), zoneCaption())}>
        <Row title={t('Workshop.date')} value={form.date} onPress={() => setPickingDate(true)} />
        <TimeField label={t('Workshop.start')} value={form.from} onChange={(from) => onChange({ from })} />
        {isKit ? null : <TimeField label={t('Workshop.end')} value={form.to} onChange={(to) => onChange({ to })} />}
      </Rows>
      {faults.time ? <Notice tone="danger" text={t(faults.time)} /> : null}
      <Rows>
        <Row
          title={t('Workshop.kind')}
          value={kindName(kinds, form.activityType)}
          disabled={!kinds.length}
          onPress={chooseKind}
        />
        {/* The explanation can be opened while the event is saved. */}
        <LockContext.Provider value={false}>
          <Row title={t('Workshop.scheduleType')} onPress={() => navigate('WorkshopIntro')} />
        </LockContext.Provider>
      </Rows>
      {mayPublish ? (
        <Rows>
          <SwitchRow
            title={t('Workshop.publicMeeting')}
            note={t('Workshop.publicMeetingNote')}
            value={form.isPublic}
            onChange={(isPublic) => onChange({ isPublic })}
          />
        </Rows>
      ) : null}
      {mayPublish && form.isPublic ? (
        <Card>
          <Field label={t('Workshop.meetingLink')} required error={errorOf('meetingLink')}>
            <Input
              value={form.meetingLink}
              placeholder="https://"
              inputMode="url"
              autoCorrect={false}
              onChangeText={(meetingLink) => onChange({ meetingLink })}
            />
          </Field>
        </Card>
      ) : null}
      <DatePicker
        visible={isPickingDate}
        mode="date"
        value={new Date(`${form.date}T00:00`)}
        title={t('Workshop.date')}
        confirmText={t('common.confirm')}
        cancelText={t('common.cancel')}
        onCancel={() => setPickingDate(false)}
        onConfirm={(picked) => {
          setPickingDate(false);
          onChange({ date: formatDateTime(picked, 'yyyy-MM-dd') });
        }}
      />
    </>
  );
}
