import { type AlertButton, type Overlay, type OverlayEntry, overlays } from '#/core/overlays';

/** How the user answers dialogs. */
export type Answers = {
  /** Typed when a device's password is asked for. Without it, the user cancels. */
  password?: string;
  /** The user confirms questions. Without it, he cancels them. */
  isSure?: true;
  /** Called with the text of each alert. */
  onRead?: (message: string) => void;
};

/** Returns a dialog's buttons. Custom dialogs have them in their props. */
const buttonsOf = (entry: OverlayEntry): AlertButton[] => {
  if (entry.kind === 'alert') return entry.buttons;
  const { buttons = [] } =
    entry.kind === 'element' ? (entry.render(() => {}).props as { buttons?: AlertButton[] }) : {};
  return buttons;
};

const answer = ({ id, entry }: Overlay, { password, isSure, onRead }: Answers) => {
  overlays.close(id);
  if (entry.kind === 'alert') onRead?.(entry.message ?? '');
  if (entry.kind === 'password') return entry.answer(password);
  const buttons = buttonsOf(entry);
  const no = buttons.find(({ style }) => style === 'cancel');
  const pressed = (!isSure && no) || buttons.at(-1);
  pressed?.onPress?.();
};

/** Answers all open dialogs. Returns whether there were any. */
export const answerDialogs = (answers: Answers): boolean => {
  const questions = overlays.list().filter((one) => one.entry.kind !== 'toast');
  for (const question of questions) answer(question, answers);
  return questions.length > 0;
};
