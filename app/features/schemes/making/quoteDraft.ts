import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import { namesOf } from '#/features/account';
import { getOwner } from '#/model/store/ownership';
import type { SchemeWish } from './schemeService';
import type { SchemeStep } from './schemeSteps';

/** A quote that is being made: the answers so far, how far they go, and whose they are. */
export type QuoteDraft = { wish: SchemeWish; step: SchemeStep; owner: string };

// It outlives the application: the phone rings, and the customer goes on later.
const KEY = 'quoteDraft';

const owner = () => getOwner() ?? '';

/** Its maker may have come in under another of his names. */
const isOwn = async ({ owner: maker }: QuoteDraft) => {
  const { account, userFlag } = store.getState().app.nimboAuth ?? {};
  const names = account ? await namesOf(account, userFlag) : new Set([owner()]);
  return !maker || names.has(maker);
};

const unkept = (error: unknown) => console.warn('The answers for the quote can’t be kept:', error);

/** When the quote was begun, by which it is known until the cloud has made it. */
export const begunAt = (wish: SchemeWish) => ('scheme' in wish ? wish.scheme : wish).begun;

/** Only the latest quote is kept, from its first answer on. A ready-made one is a mere name, and takes no answers' place. */
export const keepDraft = async (wish: SchemeWish, step: SchemeStep): Promise<void> => {
  const hasAnswers = (one?: SchemeWish) => !!one && 'scheme' in one;
  const next = { wish, step, owner: owner() };
  await kvStorage
    .update<QuoteDraft>(KEY, (draft) => (hasAnswers(draft?.wish) && !hasAnswers(wish) ? draft : next))
    .catch(unkept);
};

/** Undefined when there is none, or somebody else's. */
export const readDraft = async (): Promise<QuoteDraft | undefined> => {
  const draft = await kvStorage.readData<QuoteDraft>(KEY).catch(() => undefined);
  return draft && (await isOwn(draft)) ? draft : undefined;
};

/** The quote is made, or nobody wants it any more. Another one that was begun meanwhile stays. */
export const dropDraft = async (wish: SchemeWish): Promise<void> => {
  const isIt = (draft?: QuoteDraft) => draft && begunAt(draft.wish) === begunAt(wish);
  await kvStorage.update<QuoteDraft>(KEY, (draft) => (isIt(draft) ? undefined : draft)).catch(unkept);
};
