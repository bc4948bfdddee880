import { ask } from '#/components/overlay/ask';
import { toast } from '#/core/helpers/toast';
import { navigateByName, type RouteName } from '#/core/navigation';
import type { userLogConfig } from '#/core/telemetry/userLog';
import { type LogEvent, userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import type { Toolbox } from './Toolbox';
import type { ToolKey } from './toolMenu';

/**
 * What a tool does: opens a screen at once, with `network` and `fromNimbo`, or starts in another way. What it has to
 * wait for belongs in the toolbox's `run`: a late answer then neither asks nor opens anything once the user has gone
 * back.
 */
type Tool = { screen: RouteName } | { start: (toolbox: Toolbox) => void };

/** What opens each tool of the menu. */
export type Tools = Record<ToolKey, Tool>;

export const open = (screen: RouteName, params: object) => void navigateByName(screen, params);

/** Says for three seconds why a tool doesn't open. */
export const sayWhyNot = (key: string, params?: object) => toast.showCenterTips(I18n.t(key, params), 3000);

/** Asks how to go on. `ways`: the text of each button, and what it does. */
export const proceed = (message: string, ...ways: [textKey: string, onPress: () => void][]) =>
  void ask({
    title: I18n.t('common.notice'),
    message: I18n.t(message),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      ...ways.map(([textKey, onPress]) => ({ text: I18n.t(textKey), onPress })),
    ],
  });

/** Asks before a screen opens. `textKey`: the text of the button that opens it. */
export const openAfter = (message: string, textKey: string, screen: RouteName, params: object) =>
  proceed(message, [textKey, () => open(screen, params)]);

/** Writes an event of a tool into the operation log. */
export const log = (send: typeof userLogConfig, event: LogEvent, { network }: Toolbox) =>
  send(userLogData.toolBox, event, network.nimboGroupId, network.lnid);
