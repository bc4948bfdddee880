import { useRef, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { I18n } from '#/core/text/I18n';
import { Button } from '../kit/Button';
import { Row } from '../screen/Row';
import { lettersOf, size, space, type } from '../theme';
import { ModalSheet } from './ModalSheet';
import { SheetHead } from './SheetHead';

type Choice = { selectChannel: string; scrollIndex: number };

type Props = {
  isOpen?: boolean;
  /** The text that is chosen at first. If the list lacks it, the user has to choose. */
  initItem?: string;
  modalTitle?: string;
  dataList: string[];
  coverScreen?: boolean;
  /** `confirmed`: the confirm button closed it. */
  onCloseModal?: (confirmed: boolean, choice?: Choice) => void;
};

/**
 * A sheet on which the user chooses one text of a list. When it has closed, `onCloseModal` gets whether he confirmed a
 * text, and which.
 */
export function ListPickerModal({ isOpen = false, modalTitle, coverScreen, onCloseModal, initItem, dataList }: Props) {
  const answer = useRef<Choice>(undefined);
  return (
    <ModalSheet
      isOpen={isOpen}
      position="bottom"
      coverScreen={coverScreen}
      label={modalTitle}
      onClosed={() => {
        const choice = answer.current;
        answer.current = undefined;
        onCloseModal?.(!!choice, choice);
      }}
    >
      {(close) => (
        <>
          <SheetHead title={modalTitle} onClose={close} />
          <Choices
            texts={dataList}
            firstIndex={initItem === undefined ? -1 : dataList.indexOf(initItem)}
            onConfirm={(scrollIndex) => {
              answer.current = { selectChannel: dataList[scrollIndex] ?? '', scrollIndex };
              close();
            }}
          />
        </>
      )}
    </ModalSheet>
  );
}

/** On the narrowest phone. */
const LETTERS_PER_LINE = 28;

const TWO_LINE_HEIGHT = 64;

type ChoicesProps = { texts: string[]; firstIndex: number; onConfirm: (index: number) => void };

/** Lists the texts, with a button that confirms the one that the user has pressed. */
function Choices({ texts, firstIndex, onConfirm }: ChoicesProps) {
  const [pressedIndex, setPressedIndex] = useState<number>();
  // The texts may come after the sheet has opened.
  const chosenIndex = pressedIndex ?? firstIndex;
  // All rows have the same height, so that the list can open at any of them.
  const height = texts.some((text) => lettersOf(text) > LETTERS_PER_LINE) ? TWO_LINE_HEIGHT : size.row;
  return (
    <>
      <FlatList
        role="radiogroup"
        style={styles.list}
        data={texts}
        extraData={chosenIndex}
        initialScrollIndex={firstIndex > 4 ? firstIndex - 2 : 0}
        getItemLayout={(_, index) => ({ index, length: height, offset: height * index })}
        keyExtractor={(text, index) => `${index} ${text}`}
        renderItem={({ item, index }) => (
          <Row
            title={
              <Text numberOfLines={height > size.row ? 2 : 1} style={type.row}>
                {item}
              </Text>
            }
            chosen={index === chosenIndex}
            onPress={() => setPressedIndex(index)}
            style={{ height }}
            lineStyle={styles.line}
          />
        )}
      />
      <View style={styles.foot}>
        <Button type="primary" disabled={texts[chosenIndex] === undefined} onPress={() => onConfirm(chosenIndex)}>
          {I18n.t('common.confirm')}
        </Button>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  line: { height: '100%' },
  foot: { padding: space.l },
});
