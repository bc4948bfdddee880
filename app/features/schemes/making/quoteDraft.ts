import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { namesOf } from '#/features/account';
import { getOwner } from '#/model/store/ownership';
import type { SchemeWish } from './schemeService';
import type { SchemeStep } from './schemeSteps';

/** An unfinished quote: the answers, the current step, and its user. */
export type QuoteDraft = { wish: SchemeWish; step: SchemeStep; owner: string };

// Stored, so that the customer can continue later, for example after a phone call.
const KEY = 'quoteDraft';

/** The key of the read that shows the draft. */
export const DRAFT_KEY = ['quoteDraft'];

const owner = () => getOwner() ?? '';

/** Returns whether the user has begun the draft himself, maybe signed in with another of his names. */
const isOwnDraft = async ({ owner: maker }: QuoteDraft) => {
  const { account, userFlag } = store.getState().app.nimboAuth ?? {};
  const names = account ? await namesOf(account, userFlag) : new Set([owner()]);
  return !maker || names.has(maker);
};

const warnUnkept = (error: unknown) => console.warn('The answers for the quote can’t be kept:', error);

/** Shows the new draft on the page of quotes before the user returns there. */
const showDraft = async () => queryClient.setQueryData(DRAFT_KEY, { draft: await readDraft() });

/** Returns when the quote was begun. This identifies it until the cloud has made it. */
export const begunAt = (wish: SchemeWish) => ('scheme' in wish ? wish.scheme : wish).begun;

/**
 * Stores an unfinished quote instead of the previous one. One from a template has only a name, so it doesn't replace
 * one with answers.
 */
export const keepDraft = async (wish: SchemeWish, step: SchemeStep): Promise<void> => {
  const hasAnswers = (otherWish?: SchemeWish) => !!otherWish && 'scheme' in otherWish;
  const newDraft = { wish, step, owner: owner() };
  await kvStorage
    .update<QuoteDraft>(KEY, (draft) => (hasAnswers(draft?.wish) && !hasAnswers(wish) ? draft : newDraft))
    .then(showDraft)
    .catch(warnUnkept);
};

/** Returns undefined if there is none, or if it is another user's. */
export const readDraft = async (): Promise<QuoteDraft | undefined> => {
  const draft = await kvStorage.readData<QuoteDraft>(KEY).catch(() => undefined);
  return draft && (await isOwnDraft(draft)) ? draft : undefined;
};

/** Deletes the draft of a finished or discarded quote. Another one that was begun meanwhile stays. */
export const dropDraft = async (wish: SchemeWish): Promise<void> => {
  const isSameQuote = (draft?: QuoteDraft) => draft && begunAt(draft.wish) === begunAt(wish);
  await kvStorage
    .update<QuoteDraft>(KEY, (draft) => (isSameQuote(draft) ? undefined : draft))
    .then(showDraft)
    .catch(warnUnkept);
};
