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
import type { CloudResult } from '#/services/cloud/cloudCall';
import { deviceTypes, typeLabel } from './deviceTypes';
import { type Entry, type EntryField, type EntryKind, emptyEntry, entryForms, faultOf, titles } from './entryForms';
import { FormFault } from './FormFault';
import { addRow, type List, lists } from './listRows';
import { type Editing, type Part, partKey } from './useEditing';

type Props = {
  /** The form to show. The sheet is open while this is set. */
  kind?: EntryKind;
  editing: Editing;
  /** The part of the report that the row belongs to. */
  part: Part;
  onClosed: () => void;
  add: (entry: Entry) => Promise<CloudResult>;
};

/** The list that gets each kind of row. */
const listOf: Record<EntryKind, List> = {
  projectMember: lists.team,
  deviceList: lists.models,
  deviceDetailList: lists.devices,
};

/** The form for a new row. It stays open until the row is stored. */
export const EntrySheet = ({ kind, onClosed, ...form }: Props) => (
  <ModalSheet
    isOpen={!!kind}
    position="bottom"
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

/** Each form has its own write, so that a late one doesn't close the next form, but still shows its error. */
function Form({ kind, editing, part, add, onAdded }: FormProps) {
  const t = I18n.t;
  const fields: EntryField[] = entryForms[kind];
  const [entry, setEntry] = useState(() => emptyEntry(kind));
  const [isChecked, setChecked] = useState(false);
  const progress = useRef<ChangeProgress>({}).current;
  const [fault, setFault] = useState<string>();
  const { run, isBusy } = useWrite(
    (typed: Entry) => addRow(progress, editing, listOf[kind], typed, () => add(typed)),
    partKey(editing.network, part),
    onAdded,
    { setFault },
  );
  const set = (name: string) => (text: string) => setEntry((current) => ({ ...current, [name]: text }));
  const isRight = fields.every((field) => !faultOf(field, entry[field.name] ?? ''));
  const confirm = () => {
    setChecked(true);
    if (isRight) run(Object.fromEntries(Object.entries(entry).map(([name, text]) => [name, text.trim()])));
  };
  return (
    <FormScroll style={styles.list} contentContainerStyle={styles.fields}>
      <LockContext.Provider value={isBusy}>
        {fields.map((field) => {
          const { name, hint, kind: control = 'text', maxLength, keyboard } = field;
          const value = entry[name] ?? '';
          const error = isChecked ? faultOf(field, value) : undefined;
          const counter = control === 'lines' ? `${value.length}/${maxLength}` : undefined;
          const named = { label: t(field.label), required: field.isRequired, error };
          if (control === 'deviceType') return <TypeField key={name} {...named} value={value} onChange={set(name)} />;
          return (
            <Field key={name} {...named} help={counter}>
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
            </Field>
          );
        })}
      </LockContext.Provider>
      <FormFault isWrong={isChecked && !isRight} fault={fault} />
      <Button type="primary" loading={isBusy} onPress={confirm}>
        {t('common.confirm')}
      </Button>
    </FormScroll>
  );
}

type TypeProps = Pick<ComponentProps<typeof ChoiceField>, 'label' | 'required' | 'error'> & {
  value: string;
  onChange: (type: string) => void;
};

function TypeField({ value, onChange, ...field }: TypeProps) {
  const [isOpen, setOpen] = useState(false);
  const shown = value && typeLabel(value);
  return (
    <>
      <ChoiceField {...field} value={shown} onPress={() => setOpen(true)} />
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={I18n.t('deliveryReport.selectDevType')}
        initItem={shown}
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
