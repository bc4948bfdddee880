import { ensureSuccess, sayNothingSent, Unanswered } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { openScheme, readNewestQuotes } from './savedSchemes';
import type { SchemeResult } from './schemeRecords';
import { calculateScheme, type SchemeWish } from './schemeService';
import { track } from './track';

/** `refused`: the cloud can't calculate it. `nothing`: no devices fit. */
export type QuoteOutcome = { kind: 'made'; result: SchemeResult } | { kind: 'refused' | 'nothing' };

type Ids = (string | number)[];

/** How far the making of a quote has come, with the cloud's answer. It is kept as long as the form is open. */
type MakingProgress = ChangeProgress & { result?: Partial<SchemeResult> };

/**
 * Returns the ids of the newest quotes, or undefined if the cloud refuses to list them. Throws if it doesn't answer.
 */
const readIds = async (): Promise<Ids | undefined> => {
  try {
    return (await readNewestQuotes()).map(({ schemeId }) => schemeId);
  } catch (error) {
    if (error instanceof Unanswered) sayNothingSent(error);
    return undefined;
  }
};

/**
 * Has the cloud make a quote from `wish`, which is the user's answers or the grade of a ready-made quote. Returns the
 * quote, or that the cloud has refused or found no devices. Throws if no answer comes. If the user then tries again with
 * the same `progress`, first looks whether the cloud has made the quote all the same, so that there won't be two.
 */
export const makeScheme = async (
  progress: MakingProgress,
  name: string,
  isShowPrice: boolean,
  wish: SchemeWish,
): Promise<QuoteOutcome> => {
  const planSteps = async () => {
    const oldIds = await readIds();
    const requestQuote = async () => {
      progress.result = await ensureSuccess(calculateScheme(name, isShowPrice, wish));
      // An incomplete answer doesn't tell whether the quote exists.
      if (progress.result.status_code === undefined) throw new Unanswered();
    };
    /** Looks for the quote of a request without an answer: it has this name and wasn't there before. */
    const findQuote = async () => {
      if (!oldIds) throw new Unanswered();
      const newQuotes = (await readNewestQuotes()).filter(({ schemeId }) => !oldIds.includes(schemeId));
      const quote = newQuotes.find(({ projectName }) => projectName === name);
      if (quote) progress.result = { ...(await openScheme(quote.schemeId)), status_code: 0 };
      return !!quote;
    };
    return [{ run: requestQuote, isDone: findQuote }];
  };
  await runSteps(progress, [name, isShowPrice, wish], planSteps);

  const { result } = progress;
  if (result?.status_code !== 0) return { kind: 'refused' };
  if (!result.devices?.length) return { kind: 'nothing' };
  track(eventRecords.evPressMySchemeFinish);
  return { kind: 'made', result: { ...(result as SchemeResult), isShowPrice } };
};
