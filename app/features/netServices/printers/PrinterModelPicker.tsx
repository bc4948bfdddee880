import { useState } from 'react';
import { FlatList, StyleSheet, Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { NoData } from '#/components/screen/NoData';
import { Row } from '#/components/screen/Row';
import { SearchField } from '#/components/screen/SearchField';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { findModels } from './printerModels';

type Props = {
  isOpen: boolean;
  initItem: string;
  modalTitle: string;
  dataList: string[];
  /** Shown only with `onFeedback`. */
  feedbackText: string;
  onFeedback?: () => void;
  /** `isConfirmed`: whether the user has pressed the confirm button. */
  onCloseModal: (isConfirmed: boolean, choice: { selectChannel: string }) => void;
};

export const PrinterModelPicker = ({ isOpen, onCloseModal, ...choice }: Props) => {
  const leave = () => onCloseModal(false, { selectChannel: '' });
  return (
    <ModalSheet
      isOpen={isOpen}
      position="bottom"
      swipeToClose={false}
      label={choice.modalTitle}
      onDismiss={leave}
      style={styles.sheet}
    >
      <Models {...choice} onClose={leave} onConfirm={(selectChannel) => onCloseModal(true, { selectChannel })} />
    </ModalSheet>
  );
};

type ModelsProps = Omit<Props, 'isOpen' | 'onCloseModal'> & {
  onClose: () => void;
  onConfirm: (model: string) => void;
};

function Models({ initItem, modalTitle, dataList, feedbackText, onFeedback, onClose, onConfirm }: ModelsProps) {
  const [chosen, choose] = useState(initItem);
  const [searched, search] = useState('');
  const found = findModels(dataList, searched, (model) => model);
  return (
    <>
      <SheetHead
        title={modalTitle}
        onClose={onClose}
        right={
          <Button type="text" size="small" onPress={() => onConfirm(chosen)}>
            {I18n.t('common.confirm')}
          </Button>
        }
      />
      <SearchField value={searched} onChangeText={search} style={styles.search} />
      <FlatList
        role="radiogroup"
        data={found}
        extraData={chosen}
        keyExtractor={(model) => model}
        keyboardShouldPersistTaps="handled"
        ListEmptyComponent={<NoData tipsText={I18n.t('SearchPrintSupport.none')} />}
        renderItem={({ item }) => <Row title={item} chosen={item === chosen} onPress={() => choose(item)} />}
      />
      {onFeedback ? (
        <Press onPress={onFeedback} style={styles.feedback}>
          <Text style={styles.link}>{feedbackText}</Text>
        </Press>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  sheet: { height: 520 },
  search: { paddingHorizontal: space.l, paddingBottom: space.s },
  feedback: { padding: space.l },
  link: { ...type.label, color: Colors.primary5, textAlign: 'center' },
});
