import { tell } from '#/components/overlay/tell';
import { HalfMade } from '#/core/changes/ensureSuccess';
import { Constant } from '#/core/constants/Constant';
import { withTimeout } from '#/core/helpers/time';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { listed, sentences } from '#/core/text/phrases';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import { readIfPlanned } from '#/model/scene/smart/asking';
import { readRoutes, writeRoutes } from '#/model/scene/smart/writeRoutes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { lineName } from './lines';
import { type LinesForm, MAX_LINES } from './linesForm';

type Place = { network: NetworkRecord; fromNimbo: boolean };

/** On site the phone may have no Internet. */
const ROUTES_TIMEOUT_MS = 5000;

/** The lines that a form takes away. */
export const linesGone = ({ count }: LinesForm, before: LinesForm): string[] =>
  before.lines.slice(count, before.count).map((_, at) => lineName(count + at));

/** Those that a gateway with so many hasn't. */
export const linesBeyond = (count: number): string[] =>
  Array.from({ length: MAX_LINES }, (_, at) => lineName(at)).slice(count);

/** What has a line for its own. */
const routesIn = async ({ network, fromNimbo }: Place) => {
  if (!network.nimboGroupId || !Constant.isVanloApp()) return [];
  const reading = readIfPlanned(network, () => readRoutes(network));
  return (await (fromNimbo ? reading : withTimeout(reading, ROUTES_TIMEOUT_MS))) ?? [];
};

const routesBy = async (place: Place, lines: string[]) =>
  (await routesIn(place)).filter(({ wanAlias }) => lines.includes(wanAlias));

/** Who has one of these lines for his own, line by line. */
export const readUsers = async (place: Place, lines: string[]): Promise<{ line: string; names: string[] }[]> => {
  const routes = await routesBy(place, lines);
  return lines.flatMap((line) => {
    const names = routes.filter(({ wanAlias }) => wanAlias === line).map(({ lanDesc, lanIp }) => lanDesc || lanIp);
    return names.length ? [{ line, names }] : [];
  });
};

/** Who loses his Internet line with these. A cloud that doesn't tell keeps nobody from taking them away. */
export const readLineLosses = async (place: Place, lines: string[]): Promise<string[]> => {
  const users = await readUsers(place, lines).catch(() => []);
  return users.map(({ line, names }) => I18n.t('createNet.lineTaken', { line, names: listed(names) }));
};

const stillNamed = () => I18n.t('createNet.lineStillNamed', { page: I18n.t('sceneApply.policyRouter') });

/** A command-line router has other names for its lines than the cloud: who is still set to one that is gone, the user sees there. */
export const tellOfRoutes = async (place: Place): Promise<void> => {
  const routes = await routesIn(place).catch(() => undefined);
  if (!routes || routes.length) tell('common.notice', stillNamed());
};

/** Whoever had one of these lines for his own goes out by any. */
export const sendByAny = (place: Place, lines: string[]): Promise<void> =>
  withSceneSettled(place.network, place.fromNimbo, async () =>
    writeRoutes(place.network, [], await routesBy(place, lines)),
  );

/** The same for lines that have just been taken away. */
export const endLines = async (place: Place, lines: string[]): Promise<void> => {
  if (!lines.length) return;
  try {
    await sendByAny(place, lines);
  } catch (error) {
    if (place.fromNimbo) throw new HalfMade(sentences(stillNamed(), reasonOf(error)));
    tell('common.notice', stillNamed());
  }
};
