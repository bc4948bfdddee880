import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Field } from '#/components/screen/Field';
import { fieldBox, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { cacuNetMask, cacuNetMaskNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { netMaskList } from '#/model/scene/config/sceneDefaults';

type Props = { mask: string; onChange: (prefixLength: number) => void };

const wordsOf = (length: number | string) => `${length}  (${cacuNetMask(Number(length))})`;

export function MaskField({ mask, onChange }: Props) {
  const [isOpen, setOpen] = useState(false);
  const label = I18n.t('pageSceneWirelessItem.maskBitNumber');
  const shown = wordsOf(cacuNetMaskNum(mask));
  return (
    <Field label={label}>
      <Press role="combobox" aria-label={`${label}, ${shown}`} onPress={() => setOpen(true)} style={fieldBox}>
        <Text style={styles.text}>{shown}</Text>
        <Iconfont name="xia" color={Colors.text3} />
      </Press>
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={label}
        initItem={shown}
        dataList={netMaskList.map(wordsOf)}
        onCloseModal={(isConfirmed, choice) => {
          setOpen(false);
          const length = choice && netMaskList[choice.scrollIndex];
          if (isConfirmed && length) onChange(Number(length));
        }}
      />
    </Field>
  );
}

const styles = StyleSheet.create({ text: { ...type.row, flex: 1 } });
