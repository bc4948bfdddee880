import { type ComponentProps, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { ChoiceField } from '#/components/form/ChoiceField';
import { Button } from '#/components/kit/Button';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Field } from '#/components/screen/Field';
import { FormScroll } from '#/components/screen/FormScroll';
import { LockContext } from '#/components/screen/fieldContext';
import { Input } from '#/components/screen/Input';
import { space } from '#/components/theme';
import type { ChangeProgress } from '#/core/changes/runSteps';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { deviceTypes, typeLabel } from './deviceTypes';
import {
  type Entry,
  type EntryField,
  type EntryKind,
  emptyEntry,
  entryForms,
  entryTitles,
  faultOf,
} from './entryForms';
import { FormFault } from './FormFault';
import { addRow, type List, reportLists } from './listRows';
import { type Part, partKey } from './reportParts';

type Props = {
  /** The form to show. The sheet is open while this is set. */
  kind?: EntryKind;
  network: NetworkRecord;
  /** The part of the report that the row belongs to. */
  part: Part;
  onClosed: () => void;
  add: (entry: Entry) => Promise<CloudResult>;
};

/** The list that gets each kind of row. */
const listOf: Record<EntryKind, List> = {
  projectMember: reportLists.team,
  deviceList: reportLists.models,
  deviceDetailList: reportLists.devices,
};

/**
 * A sheet with the form for a new row of one of the report's lists, such as a device. It stays open until the row is
 * stored.
 */
export const EntrySheet = ({ kind, onClosed, ...form }: Props) => (
  <ModalSheet
    isOpen={!!kind}
    position="bottom"
    backdropPressToClose={false}
    swipeToClose={false}
    onClosed={onClosed}
    label={kind && I18n.t(entryTitles[kind])}
  >
    {(close) =>
      kind ? (
        <>
          <SheetHead title={I18n.t(entryTitles[kind])} onClose={close} />
          <Form kind={kind} onAdded={onClosed} {...form} />
        </>
      ) : null
    }
  </ModalSheet>
);

type FormProps = Omit<Props, 'onClosed'> & { kind: EntryKind; onAdded: () => void };

type ControlProps = { field: EntryField; value: string; error?: string; onChange: (text: string) => void };

/** Shows one field of the form: a choice of device types, or a text field. */
function EntryControl({ field, value, error, onChange }: ControlProps) {
  const { label, isRequired, hint, kind = 'text', maxLength, keyboard } = field;
  const fieldProps = { label: I18n.t(label), required: isRequired, error };
  if (kind === 'deviceType') return <TypeField {...fieldProps} value={value} onChange={onChange} />;
  return (
    <Field {...fieldProps} help={kind === 'lines' ? `${value.length}/${maxLength}` : undefined}>
      <Input
        value={value}
        onChangeText={onChange}
        placeholder={hint && I18n.t(hint)}
        maxLength={maxLength}
        keyboardType={keyboard}
        autoCorrect={false}
        multiline={kind === 'lines'}
        secureTextEntry={kind === 'secret' || undefined}
      />
    </Field>
  );
}

/** Removes the spaces around the texts. Those of a password belong to it. */
const trimmed = (fields: EntryField[], entry: Entry): Entry => ({
  ...entry,
  ...Object.fromEntries(
    fields.filter(({ kind }) => kind !== 'secret').map(({ name }) => [name, (entry[name] ?? '').trim()]),
  ),
});

/**
 * Asks for a new row of the report, adds it, and then calls `onAdded`. If the user closes the form before the row is
 * stored, `onAdded` isn't called, since it would close the next form. A dialog still tells if that fails.
 */
function Form({ kind, network, part, add, onAdded }: FormProps) {
  const fields: EntryField[] = entryForms[kind];
  const [entry, setEntry] = useState(() => emptyEntry(kind));
  const [isChecked, setChecked] = useState(false);
  const progress = useRef<ChangeProgress>({}).current;
  const [fault, setFault] = useState<string>();
  const { run, isBusy } = useWrite(
    (newEntry: Entry) => addRow(progress, network, listOf[kind], newEntry, () => add(newEntry)),
    partKey(network, part),
    onAdded,
    { setFault },
  );
  const faultIn = (field: EntryField) => faultOf(field, entry[field.name] ?? '');
  const isValid = !fields.some(faultIn);
  const confirm = () => {
    setChecked(true);
    if (isValid) run(trimmed(fields, entry));
  };
  return (
    <FormScroll style={styles.list} contentContainerStyle={styles.fields}>
      <LockContext.Provider value={isBusy}>
        {fields.map((field) => (
          <EntryControl
            key={field.name}
            field={field}
            value={entry[field.name] ?? ''}
            error={isChecked ? faultIn(field) : undefined}
            onChange={(text) => {
              setEntry((current) => ({ ...current, [field.name]: text }));
              setFault(undefined);
            }}
          />
        ))}
      </LockContext.Provider>
      <FormFault isWrong={isChecked && !isValid} fault={fault} />
      <Button type="primary" loading={isBusy} onPress={confirm}>
        {I18n.t('common.confirm')}
      </Button>
    </FormScroll>
  );
}

type TypeProps = Pick<ComponentProps<typeof ChoiceField>, 'label' | 'required' | 'error'> & {
  value: string;
  onChange: (type: string) => void;
};

/** A field that opens a list of device types, from which the user chooses one. */
function TypeField({ value, onChange, ...field }: TypeProps) {
  const [isOpen, setOpen] = useState(false);
  const label = value && typeLabel(value);
  return (
    <>
      <ChoiceField {...field} value={label} onPress={() => setOpen(true)} />
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={I18n.t('deliveryReport.selectDevType')}
        initItem={label}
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
});
