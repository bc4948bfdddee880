import { toast } from '#/core/helpers/toast';
import { navigateByName, type RouteName } from '#/core/navigation';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { openProgram, type SceneProgramRow } from '../../networkPage/programs';

/** A programme that the user starts in a network. */
export type Launch = NetworkTarget & { program: SceneProgramRow };

/** What the user sees next, if he is still on the page by then. */
export type NextStep = () => void;

/** Reads what the programme's first screen needs. */
export type Job = (launch: Launch) => NextStep | Promise<NextStep>;

/** Says why the programme can't be set up. */
export const refuseWith =
  (text: string): NextStep =>
  () =>
    toast.showCenterTips(text, 2000);

/** Opens the screen that sets the programme up, and hears from it when that is done. */
export const open =
  (screen: RouteName, { network, fromNimbo, program }: Launch, params: object = {}): NextStep =>
  () =>
    void navigateByName(screen, {
      network,
      fromNimbo,
      loadData: () => openProgram(network, program.key),
      ...params,
    });

/** Returns which of two introductions of the programme the user sees. */
export const planOf = (key: string): number =>
  (store.getState().app.commonABTest as Record<string, number> | undefined)?.[key] ?? 1;

type ObstacleParams = { msg?: string; unSupportCode?: { code?: number; msg?: string } } | null | undefined;

/** Returns why the network can't have a programme. The cloud says so in one of two places, if at all. */
export const obstacleOf = ({ params }: SceneProgramRow) => {
  const { msg, unSupportCode } = (params as ObstacleParams) ?? {};
  return { code: unSupportCode?.code, msg: msg || unSupportCode?.msg };
};

/** Returns why the network can't have the programme, or '' if it can. */
export const whyUnsupported = (program: SceneProgramRow): string =>
  program.isSupport ? '' : obstacleOf(program).msg || I18n.t('sceneApply.noSupportApply');

/** Like `whyUnsupported`, and reports it. */
export const isSupport = ({ network, fromNimbo, program }: Launch): string => {
  const reason = whyUnsupported(program);
  const attributes = { ...program, msg: reason || 'support', plan: planOf(program.key) };
  trackEvent(eventRecords.evSupportSceneProject, attributes, { network, fromNimbo });
  return reason;
};
