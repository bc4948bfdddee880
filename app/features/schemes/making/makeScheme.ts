import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { kvStorage } from '#/core/storage/kvStorage';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { openScheme, readNewestQuotes } from './savedSchemes';
import type { SchemeResult } from './schemeRecords';
import { calculateScheme, demandLogin, type SchemeWish } from './schemeService';
import { track } from './track';

/** `refused`: the cloud can't calculate it. `nothing`: no devices fit. */
export type QuoteOutcome = { kind: 'made'; result: SchemeResult } | { kind: 'refused' | 'nothing' };

type Ids = (string | number)[];

// The last request that the cloud hasn't answered, with the quotes that existed before. Stored, so that a repeated
// request finds that quote and doesn't make a second one.
const KEY = 'askedQuote';
type PendingRequest = { what: string; before?: Ids };

const keepRequest = (request?: PendingRequest) =>
  kvStorage.save(KEY, request).catch((error) => console.warn('The request for a quote can’t be kept:', error));

/**
 * Returns the ids of the newest quotes, or undefined if the cloud refuses to list them. Throws if it doesn't answer.
 */
const readIds = async (): Promise<Ids | undefined> => {
  try {
    return (await readNewestQuotes()).map(({ schemeId }) => schemeId);
  } catch (error) {
    // No quote was asked for yet, so none can have been made.
    if (error instanceof Unanswered) throw new Error(error.message);
    return undefined;
  }
};

/**
 * Has the cloud make a quote from `wish`, which is the user's answers or the grade of a ready-made quote. Returns the
 * quote, or that the cloud has refused or found no devices. Throws if no answer comes. If the user then tries again,
 * first looks whether the cloud has made the quote all the same, so that there won't be two.
 */
export const makeScheme = async (name: string, isShowPrice: boolean, wish: SchemeWish): Promise<QuoteOutcome> => {
  demandLogin();
  const { nimboAuth } = store.getState().app;
  const requestText = JSON.stringify([nimboAuth?.userFlag, name, isShowPrice, wish]);
  const pendingRequest = await kvStorage.readData<PendingRequest>(KEY).catch(() => undefined);
  const idsBeforeFirstTry = pendingRequest?.what === requestText ? pendingRequest.before : undefined;
  const oldIds = idsBeforeFirstTry ?? (await readIds());
  // After signing out, the quote would belong to nobody, and a new request would make a second one.
  if (!isCurrentLogin(nimboAuth)) throw new Error(I18n.t('cloudCommon.sessionNotValid'));

  let result: Partial<SchemeResult> | undefined;
  const requestQuote = async () => {
    result = await ensureSuccess(calculateScheme(name, isShowPrice, wish));
    // An incomplete answer doesn't tell whether the quote exists.
    if (result.status_code === undefined) throw new Unanswered();
  };
  /** Looks for the quote of a request without an answer: it has this name and wasn't there before. */
  const findQuote = async () => {
    if (!oldIds) throw new Unanswered();
    const newQuotes = (await readNewestQuotes()).filter(({ schemeId }) => !oldIds.includes(schemeId));
    const quote = newQuotes.find(({ projectName }) => projectName === name);
    result = quote && { ...(await openScheme(quote.schemeId)), status_code: 0 };
    return !!quote;
  };

  // If it is unknown whether the quote exists, no second one is requested.
  const isMade = idsBeforeFirstTry && (await findQuote().catch(() => Promise.reject(new Unanswered())));
  if (!isMade) {
    await keepRequest({ what: requestText, before: oldIds });
    await writeAndVerify(requestQuote, findQuote);
  }
  await keepRequest();

  if (result?.status_code !== 0) return { kind: 'refused' };
  if (!result.devices?.length) return { kind: 'nothing' };
  track(eventRecords.evPressMySchemeFinish);
  return { kind: 'made', result: { ...(result as SchemeResult), isShowPrice } };
};
