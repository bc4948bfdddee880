import { Unanswered } from '#/core/changes/ensureSuccess';
import { inTurn } from '#/core/helpers/inTurn';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { atRouter, loginRouter } from '#/features/devDetail';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { movePassword } from '#/model/onSite/knownPasswords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getKovInterfaceList } from '#/model/wan/kovLines';
import type { LanConfig, WanRouteLine } from '#/model/wan/WanConfig';
import { RECONNECT_MS, readPhoneWifi, rejoinWifi } from '../gateway/gatewayConfig';

export type RouterLines = { router: DeviceRecord; wan: WanRouteLine[]; lan: LanConfig[] };

const readLines = async (routeDevice: DeviceRecord): Promise<Pick<RouterLines, 'wan' | 'lan'>> => {
  const { wanRouteList, lanConfig: lan = [] } = await getKovInterfaceList({ routeDevice });
  return { wan: wanRouteList?.[0]?.wan ?? [], lan };
};

/** Signs in to the router and reads it. `mayAsk`: the user may be asked for its password. */
const signInAndRead = async (
  network: NetworkRecord,
  router: DeviceRecord,
  mayAsk: boolean,
): Promise<RouterLines | undefined> => {
  if (!(await loginRouter(network, router, mayAsk))) return undefined;
  const { wan, lan } = await readLines(router);
  // If the lines can't be read, the answer has one line without a port.
  if (!wan.some(({ intfName }) => intfName)) throw new Error(I18n.t('createNet.routerSilent'));
  return { router, wan, lan };
};

/** Reads the command-line router at the network's exit. Returns undefined if the user gives no password. */
export const readRouterLines = async (network: NetworkRecord): Promise<RouterLines | undefined> => {
  const [router] = network.gwLayerDevices ?? [];
  if (!router) throw new Error(I18n.t('NetInfoDetail.noRouteDevice'));
  return signInAndRead(network, router, true);
};

type Reply = { code: number; msg?: string | number; isUnanswered?: true };

/** Finds the router at one of the addresses, and reads it. Returns undefined if it is at none. */
const findRouter = async (network: NetworkRecord, router: DeviceRecord, addresses: (string | undefined)[]) => {
  const { localIp } = router;
  for (const address of addresses) {
    router.localIp = address;
    const current = await signInAndRead(network, router, false).catch(() => undefined);
    if (current) return current;
  }
  router.localIp = localIp;
  return undefined;
};

/**
 * Runs `change`, which changes the router's settings, after other changes have ended. Throws if the router refuses it.
 * `movesTo`: the new address that the change gives the router. If there is one, or if no answer comes, finds the router
 * again, and throws unless `isDone` says that it has the change.
 */
export const changeRouter = (
  network: NetworkRecord,
  router: DeviceRecord,
  change: (current: Pick<RouterLines, 'wan' | 'lan'>) => Promise<Reply>,
  isDone: (current: RouterLines) => boolean,
  movesTo?: string,
): Promise<void> =>
  inTurn(`router ${network.lnid}`, async () => {
    const wifi = movesTo ? await readPhoneWifi({ network, fromNimbo: false }) : undefined;
    if (movesTo) {
      // An earlier try without an answer may have moved the router already.
      await findRouter(network, router, [router.localIp, movesTo]);
      movePassword(network, router.localIp, movesTo);
    }
    const addresses = movesTo ? [movesTo, router.localIp] : [router.localIp];
    const { code, msg, isUnanswered } = await atRouter({ network, item: router }, async () => {
      const reply = await change(await readLines(router));
      return { ...reply, msg: `${reply.msg ?? ''}` };
    });
    if (code !== 0 && !isUnanswered) throw new Error(msg || I18n.t('utils.deviceRefused'));
    if (code === 0 && !movesTo) return;

    const rejoinAndRead = async () => {
      if (wifi) await rejoinWifi(wifi);
      return findRouter(network, router, addresses);
    };
    const until = Date.now() + RECONNECT_MS.time;
    const current = await poll(rejoinAndRead, (lines) => !!lines, { every: RECONNECT_MS.every, until });
    if (!current && wifi) throw new Error(I18n.t('createNet.joinAgain', { name: wifi.ssidName, address: movesTo }));
    if (!current) throw new Unanswered();
    if (!isDone(current)) throw new Error(I18n.t('createNet.notTaken'));
  });
