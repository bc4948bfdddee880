import { PopUp } from '#/components/overlay/PopUp';
import { I18n } from '#/core/text/I18n';

type Props = {
  isOpen: boolean;
  note: string;
  /** Why it could not be saved. */
  fault?: string;
  onChange: () => void;
  onClose: () => void;
  onConfirm: (note: string) => void;
};

/** A dialog in which the user edits the note about a member of the company. It stays open until the note is saved. */
export function NoteEditor({ isOpen, note, fault, onChange, onClose, onConfirm }: Props) {
  const t = I18n.t;
  return (
    <PopUp
      visible={isOpen}
      isTextInput
      multiline
      maxLength={1000}
      headTitle={t('staffCompany.note')}
      placeholder={t('staffCompany.placeholderTipsNote')}
      iptDefaultValue={note}
      onChangeText={onChange}
      errorMsg={fault}
      calcelText={t('common.cancel')}
      sureText={t('common.save')}
      backdropPressToClose
      onClosed={onClose}
      isCancelCallBack={onClose}
      isSureCallBack={(text = '') => onConfirm(text.trim())}
    />
  );
}
