import { commonDelay } from '#/core/helpers/time';
import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import type { Reply } from '#/services/cloud/cloudCall';
import { RequestError } from '#/services/RequestError';
import { openScheme } from './savedSchemes';
import type { SchemeListEntry, SchemeResult } from './schemeRecords';
import { calculateScheme, getSchemeList, type SchemeWish } from './schemeService';

/**
 * `refused`: the cloud can't calculate it. `nothing`: no devices fit. `lost`: there was no answer. `unknown`: nor was there
 * one the time before, and nobody can tell whether it was made then, so it isn't asked for again.
 */
export type Made = { kind: 'made'; result: SchemeResult } | { kind: 'refused' | 'nothing' | 'lost' | 'unknown' };

type Ids = (string | number)[];

const NEWEST = 10;

/** The newest quotes. Undefined: they can't be read. */
const newest = async () => {
  const { success, result } = await getSchemeList(1, NEWEST);
  return success ? result?.list : undefined;
};

const LOOKS = 3;
const BETWEEN_LOOKS = 2000;

/** The cloud may have made the quote although its answer was lost. It is the one of this name that wasn't there before. */
const pickMade = async (now: SchemeListEntry[], name: string, before: Ids): Promise<SchemeResult | undefined> => {
  const made = now.find(({ schemeId, projectName }) => projectName === name && !before.includes(schemeId));
  return made && { ...(await openScheme(made.schemeId)), status_code: 0 };
};

const findMade = async (name: string, before: Ids, looks: number): Promise<SchemeResult | undefined> => {
  const now = await newest();
  const made = now && (await pickMade(now, name, before));
  if (made || !now || looks <= 1) return made;
  await commonDelay(BETWEEN_LOOKS);
  return findMade(name, before, looks - 1);
};

// What the cloud was asked for last and hasn't answered, with the quotes that were there before. It outlives the
// application, so that who asks again gets that quote and no second one.
const KEY = 'askedQuote';
type Asked = { what: string; before?: Ids };

const keepAsked = (asked?: Asked) =>
  kvStorage.save(KEY, asked).catch((error) => console.warn('The request for a quote can’t be kept:', error));

const makeOrFind = async (
  name: string,
  isShowPrice: boolean,
  wish: SchemeWish,
): Promise<Reply<SchemeResult> | 'unknown'> => {
  const what = JSON.stringify([store.getState().app.nimboAuth?.account, name, isShowPrice, wish]);
  const [asked, now] = await Promise.all([kvStorage.readData<Asked>(KEY).catch(() => undefined), newest()]);
  const isAgain = asked?.what === what;
  if (isAgain && !now) return 'unknown';
  const before = (isAgain && asked.before) || now?.map(({ schemeId }) => schemeId);
  const earlier = isAgain && now && before && (await pickMade(now, name, before));
  if (earlier) return earlier;
  await keepAsked({ what, before });
  return calculateScheme(name, isShowPrice, wish).catch(async (error) => {
    // Who was only slow may still be at it.
    const looks = error instanceof RequestError && error.kind === 'timeout' ? LOOKS : 1;
    const made = before && (await findMade(name, before, looks));
    if (!made) throw error;
    return made;
  });
};

/** Has the cloud make a quote. Never fails. */
export const makeScheme = async (name: string, isShowPrice: boolean, wish: SchemeWish): Promise<Made> => {
  const answer = await makeOrFind(name, isShowPrice, wish).catch(() => undefined);
  if (!answer) return { kind: 'lost' };
  if (answer === 'unknown') return { kind: answer };
  await keepAsked();
  if (answer.status_code !== 0) return { kind: 'refused' };
  if (!answer.devices?.length) return { kind: 'nothing' };
  return { kind: 'made', result: { ...(answer as SchemeResult), isShowPrice } };
};
