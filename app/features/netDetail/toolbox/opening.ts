import { ask } from '#/components/overlay/ask';
import { toast } from '#/core/helpers/toast';
import { navigateByName, type RouteName } from '#/core/navigation';
import type { userLogConfig } from '#/core/telemetry/userLog';
import { type LogEvent, userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import type { Toolbox } from './Toolbox';
import type { ToolKey } from './toolMenu';

/** A screen opens at once, with `network` and `fromNimbo`. */
type Tool = { screen: RouteName } | { start: (toolbox: Toolbox) => void };

/** What opens each tool of the menu. */
export type Tools = Record<ToolKey, Tool>;

export const open = (screen: RouteName, params: object) => void navigateByName(screen, params);

/** Says for three seconds why a tool doesn't open. */
export const sayWhyNot = (key: string, params?: object) => toast.showCenterTips(I18n.t(key, params), 3000);

/** Asks how to go on. `ways`: the text of each button, and what it does. */
export const proceed = (message: string, ...ways: [act: string, onPress: () => void][]) =>
  void ask({
    title: I18n.t('common.notice'),
    message: I18n.t(message),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      ...ways.map(([act, onPress]) => ({ text: I18n.t(act), onPress })),
    ],
  });

/** Asks before a screen opens. */
export const openAfter = (message: string, act: string, screen: RouteName, params: object) =>
  proceed(message, [act, () => open(screen, params)]);

export const log = (send: typeof userLogConfig, event: LogEvent, { network }: Toolbox) =>
  send(userLogData.toolBox, event, network.nimboGroupId, network.lnid);
