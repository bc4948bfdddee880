import { currentNav, innermostRoute, isOpen } from '#/core/navigation';

/** What the user was asked about and called off, and when. */
const refused = new Map<string, number>();

/** The screen below reads again as soon as it is in front, and would ask the same. */
const ASK_AGAIN_AFTER_MS = 1500;

export const noteRefusal = (about: string) => void refused.set(about, Date.now());

/**
 * Tells whether the user may be asked for something that the screen in front needs: not once he has left it, nor when he
 * has only just said no to the same.
 */
export const whileHere = (about = '') => {
  const key = innermostRoute(currentNav())?.key;
  const isRefused = Date.now() - (refused.get(about) ?? 0) < ASK_AGAIN_AFTER_MS;
  return () => !isRefused && (!key || isOpen(key));
};
