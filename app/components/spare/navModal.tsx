/*
 * Shows a question over the app's screens and reports how the user answers it. `showModal` looks
 * up the component for the question's type, wraps the callback of each answer and hands the result
 * to the overlays. A press then passes through `_onClickButton`, which tracks the answer and
 * closes the question, before the caller's own callback runs. The handle in `openQuestion` links
 * these steps, so a new question takes the place of the previous one.
 */
import { StyleSheet, Text, View } from 'react-native';
import { type OverlayHandle, overlays } from '#/core/overlays';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { Button } from '../kit/Button';
import { Press } from '../kit/Press';
import { Surface } from '../overlay/Surface';
import { size, space, type } from '../theme';

type ModalInfo = { modalType: string; modalText: string; lastRouter?: string; nextRouter?: string };
type ModalButton = { text: string; callback?: (text: string) => void };

/**
 * Holds the latest question's handle until `close` clears it, so closing twice does nothing the
 * second time.
 */
let openQuestion: OverlayHandle | undefined;

const close = () => {
  openQuestion?.close();
  openQuestion = undefined;
};

export const _onClickButton = (clickText: string, info: ModalInfo) => {
  trackEvent(eventRecords.evClickNavModal, { clickText, ...info });
  close();
};

export const _onCloseModal = (info: ModalInfo) => _onClickButton('close', info);

/**
 * The text of a button is also its React key, so the answers to one question need different texts.
 */
type QuestionProps = { text: string; buttons: ModalButton[]; onClose: () => void };

/** Asks the user whether he wants to go back. `text` is the question, and each answer has a button. */
function BackQsModalbox({ text, buttons, onClose }: QuestionProps) {
  return (
    <Surface alert label={text} backdropOpacity={0.5} style={styles.box}>
      <Text style={styles.text}>{text}</Text>
      <View style={styles.buttons}>
        {buttons.map(({ text: label, callback }) => (
          <Button key={label} style={styles.button} onPress={() => callback?.(label)}>
            {label}
          </Button>
        ))}
      </View>
      <Press aria-label={I18n.t('components.close')} onPress={onClose} style={styles.close}>
        <Iconfont name="cuowu" size={25} />
      </Press>
    </Surface>
  );
}

const questions: Record<string, typeof BackQsModalbox | undefined> = { backQs: BackQsModalbox };

/**
 * Asks the user a question while he changes screens. Before that, closes the previous question if it is still open.
 * Returns false if there is no question of the type `modalType`, and then asks nothing.
 */
export const showModal = ({
  modalType,
  modalText = '',
  modalButtonList = [],
  lastRouter,
  nextRouter,
}: Partial<ModalInfo> & { modalType: string; modalButtonList?: ModalButton[] }): boolean => {
  const info: ModalInfo = { modalType, modalText, lastRouter, nextRouter };
  close();
  // Because `close` has already run, an unknown type still takes the previous question away,
  // although nothing replaces it.
  const Question = questions[modalType];
  if (!Question) return false;
  console.log('question while navigating', modalType);
  const buttons = modalButtonList.map(({ text, callback }) => ({
    text,
    // The question closes first and the caller's callback follows. A callback may therefore call
    // `showModal` again: in the reverse order, `close` would remove that new question at once.
    callback: () => {
      _onClickButton(text, info);
      callback?.(text);
    },
  }));
  // The cross and the back button share this, so both are tracked as "close" and neither runs a
  // callback from `modalButtonList`.
  const onClose = () => _onCloseModal(info);
  openQuestion = overlays.show({
    kind: 'element',
    render: () => <Question text={modalText} buttons={buttons} onClose={onClose} />,
    onBack: () => {
      onClose();
      return true;
    },
  });
  return true;
};

const styles = StyleSheet.create({
  box: { width: 274, minHeight: 280, padding: 15, justifyContent: 'space-between', gap: space.xl },
  text: { ...type.row, textAlign: 'center', marginTop: size.touch - 15 },
  buttons: { alignItems: 'center', gap: space.m },
  button: { width: 237 },
  close: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: size.touch,
    height: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
