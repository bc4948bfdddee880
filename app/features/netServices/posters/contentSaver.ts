import { formBaseline } from '#/core/changes/formBaseline';
import { changedIn } from '#/core/helpers/changedIn';

type Content = { materialTitle?: string; picture: string | null };

/**
 * Returns a function that writes what has changed since the last save: the user may come back to the form and save it again.
 * That function returns whether the cloud had any content before. `first`: that content when the form opened.
 */
export const contentSaver = (first?: Content) => {
  let kept = first;
  /** What was sent since without an answer: the cloud may have stored it. */
  let tried: Content[] = [];
  return async (content: Content, write: (changes: Partial<Content>) => Promise<void>): Promise<boolean> => {
    const before = kept;
    const changes = before ? changedIn(content, formBaseline(content, before, tried)) : content;
    tried.push(content);
    await write(changes);
    kept = content;
    tried = [];
    return !!before;
  };
};
