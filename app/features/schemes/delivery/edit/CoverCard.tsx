/*
 * Draws the cover's fields, the date row and the switches from the `form` it is given, and keeps
 * no copy of the values. Texts and switches travel up through `onChange` and come back in the next
 * `form`. The date takes another way: the picker's choice goes straight to `storeDate`, and the
 * row shows it once `deliveryTime` changes.
 */
import { useState } from 'react';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { DatePicker } from '#/platform/datePicker';
import { ChosenPicture } from './ChosenPicture';
import { deliveryDate, deliveryDay } from './deliveryDay';
import { storeDate, type TypedValues, titleFault, type titleForm } from './reportForm';
import { partKey } from './reportParts';
import { ThemePicture } from './ThemePicture';

const t = I18n.t;

type Props = {
  network: NetworkRecord;
  /**
   * The values to show, as `titleForm` returns them. The type follows that function, so a field
   * added there can be used here.
   */
  form: ReturnType<typeof titleForm>;
  deliveryTime: string | number | Date;
  /**
   * Gets only the field that changed, such as `{ reportTitle: 'Mine' }`, so the receiver must
   * merge it into the earlier changes.
   */
  onChange: (changes: TypedValues) => void;
};

/**
 * The fields for the report's first page (title, introduction and date), and switches for the parts that follow it.
 * Only the date is stored at once.
 */
export function CoverCard({ network, form, deliveryTime, onChange }: Props) {
  const [showDateTimePicker, setPicker] = useState(false);
  // Writes under the `title` key, because the page reads the delivery time with that part.
  const saveDate = useWrite((picked: Date) => storeDate(network, picked), partKey(network, 'title'));
  // Pairs a field of the form with the last part of its text key. `as const` keeps the names
  // literal, so that `form[name]` type-checks. The international version gets three switches, the
  // others a fourth for cameras.
  const contents = [
    ['showProjectTeam', 'team'],
    ['showPortUnAndDownLink', 'topology'],
    ['showSmartCheck', 'lastCheck'],
    ...(Constant.isIntlVersion() ? [] : ([['showMonitorInfo', 'cameras']] as const)),
  ] as const;
  return (
    <>
      <Card title={t('deliveryReport.cover')}>
        <Field label={t('deliveryReport.design')}>
          <ChosenPicture>
            <ThemePicture />
          </ChosenPicture>
        </Field>
        <Field label={t('deliveryReport.reportTitle')} error={titleFault(form)}>
          <Input
            value={form.reportTitle}
            placeholder={network.networkName}
            onChangeText={(text) => onChange({ reportTitle: text })}
          />
        </Field>
        <Field label={t('deliveryReport.introduction')}>
          <Input
            multiline
            value={form.projectIntroduction}
            placeholder={t('deliveryReport.introductionHint')}
            onChangeText={(text) => onChange({ projectIntroduction: text })}
          />
        </Field>
      </Card>
      <Rows>
        <Row
          title={t('deliveryReport.deliveryDate')}
          value={deliveryDay(deliveryTime)}
          disabled={saveDate.isBusy}
          onPress={() => setPicker(true)}
        />
      </Rows>
      <Rows title={t('deliveryReport.contents')}>
        {contents.map(([name, label]) => (
          <SwitchRow
            key={name}
            title={t(`deliveryReport.${label}`)}
            value={form[name]}
            onChange={(isOn) => onChange({ [name]: isOn })}
          />
        ))}
      </Rows>
      <DatePicker
        visible={showDateTimePicker}
        mode="date"
        value={deliveryDate(deliveryTime)}
        title={t('common.selectDate')}
        confirmText={t('common.confirm')}
        cancelText={t('common.cancel')}
        onCancel={() => setPicker(false)}
        onConfirm={(picked) => {
          // Closes the picker without waiting for the write. The date row is disabled while that
          // runs, so a second date can't be picked in the meantime.
          setPicker(false);
          saveDate.run(picked);
        }}
      />
    </>
  );
}
