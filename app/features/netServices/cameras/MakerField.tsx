import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { askName } from '#/components/overlay/askName';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Field } from '#/components/screen/Field';
import { fieldBox, hintColor, type, unusable } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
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

type Props = { maker?: Id; disabled: boolean; onChange: (maker: Id) => void };

/** Who made a recorder. Whoever doesn't find the maker can say which one is missing. */
export function MakerField({ maker, disabled, onChange }: Props) {
  const t = I18n.t;
  const [isOpen, setOpen] = useState(false);
  const read = useMakers();
  const makers = read.data?.makers ?? [];
  const names = [...makers.map(({ name }) => name), t('ipc.others')];
  const chosen = makers.find(({ id }) => id === maker)?.name;
  const label = t('NetInfoDetail.NVRVendor');
  const isUnread = !read.data && !!read.error && !read.isFetching;
  return (
    <Field label={label} error={isUnread ? t('ipc.makersUnread') : undefined}>
      <Press
        role="combobox"
        disabled={disabled}
        aria-label={[label, chosen].filter(Boolean).join(', ')}
        onPress={() => (isUnread ? void read.refetch() : setOpen(true))}
        style={[fieldBox, disabled && unusable]}
      >
        <Text style={[styles.text, !chosen && styles.hint]}>{chosen ?? t('ipc.chooseMaker')}</Text>
        <Iconfont name={isUnread ? 'shuaxin' : 'xia'} color={Colors.text3} />
      </Press>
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
    </Field>
  );
}

const styles = StyleSheet.create({ text: { ...type.row, flex: 1 }, hint: { color: hintColor } });
