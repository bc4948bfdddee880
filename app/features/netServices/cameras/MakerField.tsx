import { useState } from 'react';
import { ChoiceField } from '#/components/form/ChoiceField';
import { askName } from '#/components/overlay/askName';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { I18n } from '#/core/text/I18n';
import { LONGEST_OPINION, sendVendorOpinion } from './sendVendorOpinion';
import { useMakers } from './useMakers';

type Id = string | number;

const askForMaker = () =>
  askName({
    title: I18n.t('ipc.otherVendorTitle'),
    tips: I18n.t('ipc.otherVendorTip'),
    name: '',
    check: (name) => (name.length > LONGEST_OPINION ? I18n.t('ipc.nameTooLong', { most: LONGEST_OPINION }) : ''),
    onConfirm: sendVendorOpinion,
  });

type Props = { maker?: Id; disabled: boolean; error?: string; onChange: (maker: Id) => void };

/** Who made a recorder. Whoever doesn't find the maker can say which one is missing. */
export function MakerField({ maker, disabled, error, onChange }: Props) {
  const t = I18n.t;
  const [isOpen, setOpen] = useState(false);
  const read = useMakers();
  const makers = read.data?.makers ?? [];
  const names = [...makers.map(({ name }) => name), t('ipc.others')];
  const chosen = makers.find(({ id }) => id === maker)?.name;
  const label = t('NetInfoDetail.NVRVendor');
  const isUnread = !read.data && !!read.error && !read.isFetching;
  return (
    <>
      <ChoiceField
        label={label}
        value={chosen}
        error={isUnread ? t('ipc.makersUnread') : error}
        required
        icon={isUnread ? 'shuaxin' : undefined}
        disabled={disabled}
        onPress={() => (isUnread ? void read.refetch() : setOpen(true))}
      />
      <ListPickerModal
        isOpen={isOpen && !!read.data}
        modalTitle={label}
        initItem={chosen}
        dataList={names}
        onCloseModal={(isConfirmed, choice) => {
          setOpen(false);
          if (!isConfirmed || !choice) return;
          const picked = makers[choice.scrollIndex];
          if (picked) onChange(picked.id);
          else askForMaker();
        }}
      />
    </>
  );
}
