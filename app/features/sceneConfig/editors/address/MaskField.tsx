import { useState } from 'react';
import { ChoiceField } from '#/components/form/ChoiceField';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { cacuNetMask, cacuNetMaskNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { netMaskList } from '#/model/scene/config/sceneDefaults';

type Props = { mask: string; onChange: (prefixLength: number) => void };

const wordsOf = (length: number | string) => `${length}  (${cacuNetMask(Number(length))})`;

/** Lets the user choose a netmask by its length in bits. */
export function MaskField({ mask, onChange }: Props) {
  const [isOpen, setOpen] = useState(false);
  const label = I18n.t('pageSceneWirelessItem.maskBitNumber');
  const currentWords = wordsOf(cacuNetMaskNum(mask));
  return (
    <>
      <ChoiceField label={label} value={currentWords} onPress={() => setOpen(true)} />
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={label}
        initItem={currentWords}
        dataList={netMaskList.map(wordsOf)}
        onCloseModal={(isConfirmed, choice) => {
          setOpen(false);
          const length = choice && netMaskList[choice.scrollIndex];
          if (isConfirmed && length) onChange(Number(length));
        }}
      />
    </>
  );
}
