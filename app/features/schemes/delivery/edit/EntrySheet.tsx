import { useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { fieldBox, hintColor, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { deviceTypes, typeLabel } from './deviceTypes';
import { type Entry, type EntryField, type EntryKind, emptyEntry, entryForms, faultOf, titles } from './entryForms';
import { FormFault } from './FormFault';
import { type Editing, type Part, useReportWrite } from './useEditing';

type Props = {
  /** The sheet is open while there is something to enter. */
  kind?: EntryKind;
  editing: Editing;
  /** The part of the report that gets the row. */
  part: Part;
  onClosed: () => void;
  add: (entry: Entry) => Promise<CloudResult>;
};

/** The form of a row that the user adds. It stays until the row is stored. */
export const EntrySheet = ({ kind, onClosed, ...form }: Props) => (
  <ModalSheet
    isOpen={!!kind}
    position="bottom"
    coverScreen
    backdropPressToClose={false}
    swipeToClose={false}
    onClosed={onClosed}
    label={kind && I18n.t(titles[kind])}
  >
    {(close) =>
      kind ? (
        <>
          <SheetHead title={I18n.t(titles[kind])} onClose={close} />
          <Form kind={kind} onAdded={onClosed} {...form} />
        </>
      ) : null
    }
  </ModalSheet>
);

type FormProps = Omit<Props, 'onClosed'> & { kind: EntryKind; onAdded: () => void };

/** The write is the form's own: one that ends late leaves the next form alone, and its failure is still told. */
function Form({ kind, editing, part, add, onAdded }: FormProps) {
  const t = I18n.t;
  const fields: EntryField[] = entryForms[kind];
  const [entry, setEntry] = useState(() => emptyEntry(kind));
  const [isChecked, setChecked] = useState(false);
  const { run, isBusy, fault } = useReportWrite(editing, part, 'deliveryReport.addFail', add, onAdded);
  const set = (name: string) => (text: string) => setEntry((now) => ({ ...now, [name]: text }));
  const isRight = fields.every((field) => !faultOf(field, entry[field.name] ?? ''));
  const confirm = () => {
    setChecked(true);
    if (isRight) run(Object.fromEntries(Object.entries(entry).map(([name, text]) => [name, text.trim()])));
  };
  return (
    <ScrollView style={styles.list} contentContainerStyle={styles.fields} keyboardShouldPersistTaps="handled">
      {fields.map((field) => {
        const { name, hint, kind: control = 'text', maxLength, keyboard } = field;
        const value = entry[name] ?? '';
        const error = isChecked ? faultOf(field, value) : undefined;
        const counter = control === 'lines' ? `${value.length}/${maxLength}` : undefined;
        return (
          <Field key={name} label={t(field.label)} required={field.isRequired} error={error} help={counter}>
            {control === 'deviceType' ? (
              <TypeChoice label={t(field.label)} value={value} onChange={set(name)} />
            ) : (
              <Input
                value={value}
                onChangeText={set(name)}
                placeholder={hint && t(hint)}
                maxLength={maxLength}
                keyboardType={keyboard}
                autoCorrect={false}
                multiline={control === 'lines'}
                secureTextEntry={control === 'secret' || undefined}
              />
            )}
          </Field>
        );
      })}
      <FormFault isWrong={isChecked && !isRight} fault={fault} />
      <Button type="primary" loading={isBusy} onPress={confirm}>
        {t('common.confirm')}
      </Button>
    </ScrollView>
  );
}

type ChoiceProps = { label: string; value: string; onChange: (type: string) => void };

function TypeChoice({ label, value, onChange }: ChoiceProps) {
  const [isOpen, setOpen] = useState(false);
  const shown = value ? typeLabel(value) : I18n.t('deliveryReport.clickSelect');
  return (
    <>
      <Press role="combobox" aria-label={`${label}, ${shown}`} onPress={() => setOpen(true)} style={fieldBox}>
        <Text numberOfLines={1} style={[styles.choice, !value && styles.hint]}>
          {shown}
        </Text>
        <Iconfont name="xia" color={Colors.text3} />
      </Press>
      <ListPickerModal
        isOpen={isOpen}
        coverScreen
        modalTitle={I18n.t('deliveryReport.selectDevType')}
        initItem={value && typeLabel(value)}
        dataList={deviceTypes.map(typeLabel)}
        onCloseModal={(isConfirmed, choice) => {
          setOpen(false);
          const selectProductType = choice && deviceTypes[choice.scrollIndex];
          if (isConfirmed && selectProductType) onChange(selectProductType);
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  fields: { gap: space.l, paddingHorizontal: space.l, paddingBottom: space.l },
  choice: { ...type.row, flex: 1 },
  hint: { color: hintColor },
});
