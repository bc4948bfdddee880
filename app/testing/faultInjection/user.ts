import { type AlertButton, type Overlay, type OverlayEntry, overlays } from '#/core/overlays';

/** What the user does with the questions that come up. */
export type Answers = {
  /** Typed when a device's password is asked for. Without one he calls the question off. */
  password?: string;
  /** He goes on where he is asked whether he is sure. Else he calls it off. */
  isSure?: true;
  /** What he reads in a dialog with words alone. */
  onRead?: (message: string) => void;
};

/** Dialogs that are drawn in a way of their own have their buttons among their properties. */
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

/** Reads and answers what is on the screen. Tells whether there was something. */
export const answerDialogs = (answers: Answers): boolean => {
  const questions = overlays.list().filter((one) => one.entry.kind !== 'toast');
  for (const question of questions) answer(question, answers);
  return questions.length > 0;
};
