import { formBaseline } from '#/core/changes/formBaseline';
import { changedIn } from '#/core/helpers/changedIn';

type Content = { materialTitle?: string; picture: string | null };

/**
 * For a form that stays beneath the next page: the user may come back and save it again. `first`: what the cloud kept when it
 * opened; of a new poster that is nothing. `write` gets what is to be sent. Tells whether the cloud kept something before.
 */
export const contentSaver = (first?: Content) => {
  let kept = first;
  /** What was sent since, and may hold though no answer came. */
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
