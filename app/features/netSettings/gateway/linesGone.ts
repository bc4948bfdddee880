import { tell } from '#/components/overlay/tell';
import { HalfMade, unlessRefused } from '#/core/accepted';
import { Constant } from '#/core/constants/Constant';
import { withTimeout } from '#/core/helpers/time';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { listed, sentences } from '#/core/text/phrases';
import { besideScene } from '#/model/scene/config/untilSettled';
import { readRoutes, writeRoutes } from '#/model/scene/smart/writeRoutes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { lineName } from './lines';
import type { LinesForm } from './linesForm';

type Place = { network: NetworkRecord; fromNimbo: boolean };

/** On site the phone may have no Internet. In milliseconds. */
const PATIENCE = 5000;

/** The lines that a form takes away. */
export const linesGone = ({ count }: LinesForm, before: LinesForm): string[] =>
  before.lines.slice(count, before.count).map((_, at) => lineName(count + at));

/** What goes out by one of these lines, and by no other. */
const routesBy = async ({ network, fromNimbo }: Place, lines: string[]) => {
  if (!network.nimboGroupId || !Constant.isVanloApp()) return [];
  const reading = unlessRefused(() => readRoutes(network));
  const routes = (await (fromNimbo ? reading : withTimeout(reading, PATIENCE))) ?? [];
  return routes.filter(({ wanAlias }) => lines.includes(wanAlias));
};

/** Who loses his Internet line with these. A cloud that doesn't tell keeps nobody from taking them away. */
export const readLineLosses = async (place: Place, lines: string[]): Promise<string[]> => {
  const routes = await routesBy(place, lines).catch(() => []);
  return lines.flatMap((line) => {
    const names = routes.filter(({ wanAlias }) => wanAlias === line).map(({ lanDesc, lanIp }) => lanDesc || lanIp);
    return names.length ? [I18n.t('createNet.lineTaken', { line, names: listed(names) })] : [];
  });
};

/** Whoever had one of these lines for his own goes out by any. */
export const endLines = async (place: Place, lines: string[]): Promise<void> => {
  if (!lines.length) return;
  const { network, fromNimbo } = place;
  try {
    await besideScene(network, fromNimbo, async () => writeRoutes(network, [], await routesBy(place, lines)));
  } catch (error) {
    const left = I18n.t('createNet.lineStillNamed', { page: I18n.t('sceneApply.policyRouter') });
    if (fromNimbo) throw new HalfMade(sentences(left, reasonOf(error)));
    tell('common.notice', left);
  }
};
