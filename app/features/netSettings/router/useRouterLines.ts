/*
 * Gives a screen the lines and ports of a command-line router, read on site, and refuses before
 * any request if the network was opened through the cloud.
 */
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import { type RouterLines, readRouterLines } from './routerLines';

type Route = { key: string; params: NetworkParams };

/** Reads the router's lines. Closes the screen if the user gives no password. */
export const useRouterLines = (route: Route) => {
  const { network, fromNimbo } = route.params;
  return useRead<RouterLines>(['router', network.lnid, route.key], async () => {
    if (fromNimbo) throw new Error(I18n.t('createNet.dontSupportWANConfigRemote'));
    const lines = await readRouterLines(network);
    if (lines) return lines;
    // Closing gives the read no lines to return, so it also has to end with an error.
    back(route);
    throw new Error(I18n.t('domain.passwordError'));
  });
};
