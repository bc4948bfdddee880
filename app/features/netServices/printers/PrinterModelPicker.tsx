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

/** A sheet on which the user searches a maker's printer models, chooses one and confirms it. */
export const PrinterModelPicker = ({ isOpen, onCloseModal, ...choice }: Props) => {
  const cancel = () => onCloseModal(false, { selectChannel: '' });
  return (
    <ModalSheet
      isOpen={isOpen}
      position="bottom"
      swipeToClose={false}
      label={choice.modalTitle}
      onDismiss={cancel}
      style={styles.sheet}
    >
      <Models {...choice} onClose={cancel} onConfirm={(selectChannel) => onCloseModal(true, { selectChannel })} />
    </ModalSheet>
  );
};

type ModelsProps = Omit<Props, 'isOpen' | 'onCloseModal'> & {
  onClose: () => void;
  onConfirm: (model: string) => void;
};

/** Lists the models that match the search, with a link to report a missing one. */
function Models({ initItem, modalTitle, dataList, feedbackText, onFeedback, onClose, onConfirm }: ModelsProps) {
  const [chosenModel, choose] = useState(initItem);
  const [searchText, search] = useState('');
  const foundModels = findModels(dataList, searchText, (model) => model);
  return (
    <>
      <SheetHead
        title={modalTitle}
        onClose={onClose}
        right={
          <Button type="text" size="small" onPress={() => onConfirm(chosenModel)}>
            {I18n.t('common.confirm')}
          </Button>
        }
      />
      <SearchField value={searchText} onChangeText={search} style={styles.search} />
      <FlatList
        role="radiogroup"
        data={foundModels}
        extraData={chosenModel}
        keyExtractor={(model) => model}
        keyboardShouldPersistTaps="handled"
        ListEmptyComponent={<NoData tipsText={I18n.t('SearchPrintSupport.none')} />}
        renderItem={({ item }) => <Row title={item} chosen={item === chosenModel} onPress={() => choose(item)} />}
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
