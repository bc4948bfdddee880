import { formBaseline } from '#/core/changes/formBaseline';
import { changedIn } from '#/core/helpers/changedIn';

type Content = { materialTitle?: string; picture: string | null };

/**
 * Returns a function that saves a form's content, each time only what has changed since the last save: the user may
 * come back to the form and save it again. That function returns whether the cloud had any content before.
 * `firstContent`: that content when the form opened.
 */
export const contentSaver = (firstContent?: Content) => {
  let savedContent = firstContent;
  /** What was sent since without an answer: the cloud may have stored it. */
  let unansweredContents: Content[] = [];
  return async (content: Content, write: (changes: Partial<Content>) => Promise<void>): Promise<boolean> => {
    const before = savedContent;
    const changes = before ? changedIn(content, formBaseline(content, before, unansweredContents)) : content;
    unansweredContents.push(content);
    await write(changes);
    savedContent = content;
    unansweredContents = [];
    return !!before;
  };
};
