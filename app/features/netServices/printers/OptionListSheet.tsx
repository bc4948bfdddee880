import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Row } from '#/components/screen/Row';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

type Option = { name: string; tip?: string };

type Props = {
  isOpen: boolean;
  initTitle?: string;
  showList: readonly Option[];
  /** The row that is chosen when it opens; -1: none. */
  selectedIndex?: number;
  modalHeight?: number;
  /** `confirmed`: whether the user has pressed the confirm button. */
  onClosed: (confirmed: boolean, index: number) => void;
};

/**
 * A sheet on which the user chooses one of several options and confirms it. `onClosed` gets his choice once the sheet
 * has closed.
 */
export function OptionListSheet({ isOpen, initTitle, showList, selectedIndex = -1, modalHeight, onClosed }: Props) {
  const confirmedIndex = useRef(-1);
  return (
    <ModalSheet
      isOpen={isOpen}
      position="bottom"
      label={initTitle}
      style={{ minHeight: modalHeight }}
      onClosed={() => {
        const index = confirmedIndex.current;
        confirmedIndex.current = -1;
        onClosed(index >= 0, index);
      }}
    >
      {(close) => (
        <>
          <SheetHead title={initTitle} onClose={close} />
          <Options
            options={showList}
            firstIndex={selectedIndex}
            onConfirm={(index) => {
              confirmedIndex.current = index;
              close();
            }}
          />
        </>
      )}
    </ModalSheet>
  );
}

type OptionsProps = { options: readonly Option[]; firstIndex: number; onConfirm: (index: number) => void };

/** Lists options, of which the user chooses one and confirms it. `firstIndex`: the one that is chosen at first. */
function Options({ options, firstIndex, onConfirm }: OptionsProps) {
  const [chosenIndex, choose] = useState(firstIndex);
  return (
    <>
      <ScrollView role="radiogroup" style={styles.list}>
        {options.map(({ name, tip }, index) => (
          <Row key={name} title={name} note={tip} chosen={index === chosenIndex} onPress={() => choose(index)} />
        ))}
      </ScrollView>
      <View style={styles.foot}>
        <Button type="primary" disabled={chosenIndex < 0} onPress={() => onConfirm(chosenIndex)}>
          {I18n.t('common.confirm')}
        </Button>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  foot: { padding: space.l },
});
