import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { kvStorage } from '#/core/storage/kvStorage';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { openScheme, readNewest } from './savedSchemes';
import type { SchemeResult } from './schemeRecords';
import { calculateScheme, demandLogin, type SchemeWish } from './schemeService';
import { track } from './track';

/** `refused`: the cloud can't calculate it. `nothing`: no devices fit. */
export type Made = { kind: 'made'; result: SchemeResult } | { kind: 'refused' | 'nothing' };

type Ids = (string | number)[];

// The last request that the cloud hasn't answered, with the quotes that existed before. Stored, so that a repeated request
// finds that quote and doesn't make a second one.
const KEY = 'askedQuote';
type Asked = { what: string; before?: Ids };

const keepAsked = (request?: Asked) =>
  kvStorage.save(KEY, request).catch((error) => console.warn('The request for a quote can’t be kept:', error));

/** Returns undefined if the cloud refuses to list them. Throws if it doesn't answer. */
const readIds = async (): Promise<Ids | undefined> => {
  try {
    return (await readNewest()).map(({ schemeId }) => schemeId);
  } catch (error) {
    // No quote was asked for yet, so none can have been made.
    if (error instanceof Unanswered) throw new Error(error.message);
    return undefined;
  }
};

/** Has the cloud make a quote. Throws if no answer comes. */
export const makeScheme = async (name: string, isShowPrice: boolean, wish: SchemeWish): Promise<Made> => {
  demandLogin();
  const { nimboAuth } = store.getState().app;
  const what = JSON.stringify([nimboAuth?.userFlag, name, isShowPrice, wish]);
  const request = await kvStorage.readData<Asked>(KEY).catch(() => undefined);
  const earlier = request?.what === what ? request.before : undefined;
  const before = earlier ?? (await readIds());
  // After signing out, the quote would belong to nobody, and a new request would make a second one.
  if (!isCurrentLogin(nimboAuth)) throw new Error(I18n.t('cloudCommon.sessionNotValid'));

  let result: Partial<SchemeResult> | undefined;
  /** If the answer was lost, the cloud may have made the quote: it has this name and wasn't there before. */
  const isMade = async () => {
    if (!before) throw new Unanswered();
    const made = (await readNewest()).find((one) => one.projectName === name && !before.includes(one.schemeId));
    result = made && { ...(await openScheme(made.schemeId)), status_code: 0 };
    return !!made;
  };
  const calculate = async () => {
    result = await ensureSuccess(calculateScheme(name, isShowPrice, wish));
    // An incomplete answer doesn't tell whether the quote exists.
    if (result.status_code === undefined) throw new Unanswered();
  };
  // If it is unknown whether the quote exists, no second one is requested.
  const wasMade = earlier && (await isMade().catch(() => Promise.reject(new Unanswered())));
  if (!wasMade) {
    await keepAsked({ what, before });
    await writeAndVerify(calculate, isMade);
  }
  await keepAsked();
  if (result?.status_code !== 0) return { kind: 'refused' };
  if (!result.devices?.length) return { kind: 'nothing' };
  track(eventRecords.evPressMySchemeFinish);
  return { kind: 'made', result: { ...(result as SchemeResult), isShowPrice } };
};
