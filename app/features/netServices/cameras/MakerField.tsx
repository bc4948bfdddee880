/*
 * Joins a form field, a list picker and a name dialog into one input for a maker. The parent owns
 * the chosen id, while a typed name is kept only in this component, because the parent gets an
 * empty text for it. Closing the picker leads either straight to `onChange` or to the name dialog,
 * which calls it later.
 */
import { useState } from 'react';
import { ChoiceField } from '#/components/form/ChoiceField';
import { askName } from '#/components/overlay/askName';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { I18n } from '#/core/text/I18n';
import { MAX_OPINION_LENGTH, sendVendorOpinion } from './sendVendorOpinion';
import { useMakers } from './useMakers';

type MakerId = string | number;

/**
 * Returns the error to show, or an empty text for a valid name. A name of exactly
 * `MAX_OPINION_LENGTH` still passes.
 */
const wrongMaker = (name: string) => {
  if (!name) return I18n.t('ipc.inputStaName');
  return name.length > MAX_OPINION_LENGTH ? I18n.t('ipc.nameTooLong', { most: MAX_OPINION_LENGTH }) : '';
};

const askForMaker = (onConfirm: (name: string) => void) =>
  askName({
    title: I18n.t('ipc.otherVendorTitle'),
    tips: I18n.t('ipc.otherVendorTip'),
    name: '',
    check: wrongMaker,
    onConfirm,
  });

type Props = { maker?: MakerId; disabled: boolean; error?: string; onChange: (maker: MakerId) => void };

/**
 * Lets the user choose a recorder's maker from the cloud's list. For a maker that isn't listed, he types its name: it
 * is sent to us as a suggestion, and `onChange` gets an empty text.
 */
export function MakerField({ maker, disabled, error, onChange }: Props) {
  const t = I18n.t;
  const [isOpen, setOpen] = useState(false);
  const [unlistedMaker, setUnlistedMaker] = useState('');
  const query = useMakers();
  const makers = query.data?.makers ?? [];
  // The entry for others must stay last: the picker reports a position, and `makers` is looked up
  // with the same one.
  const names = [...makers.map(({ name }) => name), t('ipc.others')];
  const makerName = makers.find(({ id }) => id === maker)?.name;
  const label = t('NetInfoDetail.NVRVendor');
  // True only if there is nothing to choose from and no reading is under way. The field then shows
  // the error and a press reads the list again instead of opening it.
  const isUnread = !query.data && !!query.error && !query.isFetching;
  const askForUnlistedMaker = () =>
    askForMaker((name) => {
      // The result isn't waited for, so the field takes on the name at once.
      sendVendorOpinion(name);
      setUnlistedMaker(name);
      onChange('');
    });
  const onClosePicker = (isConfirmed: boolean, choice?: { scrollIndex: number }) => {
    setOpen(false);
    if (!isConfirmed || !choice) return;
    // With one maker, position 0 gives that maker, while position 1, the entry for others, gives
    // undefined and so leads to the name dialog.
    const listedMaker = makers[choice.scrollIndex];
    if (listedMaker) onChange(listedMaker.id);
    else askForUnlistedMaker();
  };
  // A press while the makers are still loading is remembered in `isOpen`, and the picker opens
  // once they arrive. A listed maker takes precedence over a name typed earlier, both in the field
  // and as the picker's first choice.
  return (
    <>
      <ChoiceField
        label={label}
        value={makerName ?? unlistedMaker}
        error={isUnread ? t('ipc.makersUnread') : error}
        required
        icon={isUnread ? 'shuaxin' : undefined}
        disabled={disabled}
        onPress={() => (isUnread ? void query.refetch() : setOpen(true))}
      />
      <ListPickerModal
        isOpen={isOpen && !!query.data}
        modalTitle={label}
        initItem={makerName ?? (unlistedMaker && t('ipc.others'))}
        dataList={names}
        onCloseModal={onClosePicker}
      />
    </>
  );
}
