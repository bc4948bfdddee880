import { ask } from '#/components/overlay/ask';
import { toast } from '#/core/helpers/toast';
import { navigateByName, type RouteName } from '#/core/navigation';
import type { userLogConfig } from '#/core/telemetry/userLog';
import type { LogEvent } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import type { Toolbox } from './Toolbox';
import type { ToolKey } from './toolMenu';

/**
 * What a tool does: opens a screen at once, with `network` and `fromNimbo`, or starts in another way. What it has to
 * wait for belongs in the toolbox's `run`: a late answer then neither asks nor opens anything once the user has gone
 * back.
 */
type Tool = {
  /** What a press writes into the operation log, also if the tool then doesn't open. */
  log?: [send: typeof userLogConfig, module: Parameters<typeof userLogConfig>[0], event: LogEvent];
} & ({ screen: RouteName } | { start: (toolbox: Toolbox) => void });

/** What opens each tool of the menu. */
export type Tools = Record<ToolKey, Tool>;

export const open = (screen: RouteName, params: object) => void navigateByName(screen, params);

/** Opens a screen that also gets what the page has read of the topology. */
export const openWithTopology = (screen: RouteName, { network, reState }: Toolbox) =>
  open(screen, { network, topoType: reState?.topoType, topoInfo: reState?.topoInfo });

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
