import { tell } from '#/components/overlay/tell';
import { HalfMade } from '#/core/changes/ensureSuccess';
import { Constant } from '#/core/constants/Constant';
import { withTimeout } from '#/core/helpers/time';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { listed, sentences } from '#/core/text/phrases';
import { hasCloudSettings } from '#/model/devices/getMasterInfo';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import { readIfPlanned } from '#/model/scene/smart/asking';
import { readRoutes, writeRoutes } from '#/model/scene/smart/writeRoutes';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { lineName } from './lines';
import { type LinesForm, MAX_LINES } from './linesForm';

/** On site the phone may have no Internet. */
const ROUTES_TIMEOUT_MS = 5000;

/** Names the lines that the gateway loses by the change. */
export const removedLinesOf = ({ count }: LinesForm, before: LinesForm): string[] =>
  before.lines.slice(count, before.count).map((_, index) => lineName(count + index));

/** The lines that a gateway with `count` lines doesn't have. */
export const linesBeyond = (count: number): string[] =>
  Array.from({ length: MAX_LINES }, (_, index) => lineName(index)).slice(count);

/** Reads which address ranges use a certain line. */
const readRoutesOf = async ({ network, fromNimbo }: NetworkTarget) => {
  if (!Constant.isVanloApp() || !(await hasCloudSettings(network, fromNimbo))) return [];
  const reading = readIfPlanned(network, () => readRoutes(network));
  return (await (fromNimbo ? reading : withTimeout(reading, ROUTES_TIMEOUT_MS))) ?? [];
};

const readRoutesTo = async (target: NetworkTarget, lines: string[]) =>
  (await readRoutesOf(target)).filter(({ wanAlias }) => lines.includes(wanAlias));

/** Names the address ranges that use each of these lines. */
export const readUsers = async (
  target: NetworkTarget,
  lines: string[],
): Promise<{ line: string; names: string[] }[]> => {
  const routes = await readRoutesTo(target, lines);
  return lines.flatMap((line) => {
    const names = routes.filter(({ wanAlias }) => wanAlias === line).map(({ lanDesc, lanIp }) => lanDesc || lanIp);
    return names.length ? [{ line, names }] : [];
  });
};

/** Returns warnings of address ranges that use these lines. Empty if the cloud doesn't answer. */
export const readRouteWarnings = async (target: NetworkTarget, lines: string[]): Promise<string[]> => {
  const users = await readUsers(target, lines).catch(() => []);
  return users.map(({ line, names }) => I18n.t('createNet.lineTaken', { line, names: listed(names) }));
};

const checkRoutesText = () => I18n.t('createNet.lineStillNamed', { page: I18n.t('sceneApply.policyRouter') });

/** Tells the user to check the address ranges himself: the cloud names a command-line router's lines differently. */
export const tellOfRoutes = async (target: NetworkTarget): Promise<void> => {
  const routes = await readRoutesOf(target).catch(() => undefined);
  if (!routes || routes.length) tell('common.notice', checkRoutesText());
};

/** Lets the address ranges that use these lines use any. */
export const endRoutesTo = (target: NetworkTarget, lines: string[]): Promise<void> =>
  withSceneSettled(target.network, target.fromNimbo, async () =>
    writeRoutes(target.network, [], await readRoutesTo(target, lines)),
  );

/** Does the same for lines that were just removed. On site, a failure is only reported. */
export const endRoutesToRemovedLines = async (target: NetworkTarget, lines: string[]): Promise<void> => {
  if (!lines.length) return;
  try {
    await endRoutesTo(target, lines);
  } catch (error) {
    if (target.fromNimbo) throw new HalfMade(sentences(checkRoutesText(), reasonOf(error)));
    tell('common.notice', checkRoutesText());
  }
};
