/*
 * Changes a router over a direct connection: the address of its first LAN port, or the way its
 * first Internet line gets an address. `atRouter` connects, reads the lines once and hands both to
 * the change. The change turns them into form entries, derives the edits, and returns undefined if
 * the form's check finds a fault. Only `save` writes.
 */
import { readVlanRanges } from '#/features/netSettings/gateway/vlanRanges';
import { changedLans, lanEditFault } from '#/features/netSettings/router/lanEdits';
import {
  changedLines,
  editCurrentLines,
  entryOf,
  hasEntries,
  routerFault,
} from '#/features/netSettings/router/lineEdits';
import { changeRouter, type RouterLines, readRouterLines } from '#/features/netSettings/router/routerLines';
import { saveRouterLans } from '#/features/netSettings/router/saveRouterLans';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { configKovNetwork } from '#/model/wan/kovLines';
import { openOnSite } from './allTools';
import type { Change, Changes, Context } from './Change';
import { TAKEN_ADDRESSES } from './choices';

// The pages of a command-line router. They replace a gateway's, and work only on site.

type Opened = { network: NetworkRecord; lines: RouterLines };

/**
 * A failed connection counts as 'nothing to do' and not as an error. A failure while the lines are
 * read isn't caught, and reaches the caller.
 */
const atRouter =
  (change: (opened: Opened, pick: Context['pick']) => ReturnType<Change>): Change =>
  async (context) => {
    // An earlier change may have taken the phone off its Wi-Fi.
    const network = await openOnSite(context).catch(() => undefined);
    const lines = network && (await readRouterLines(network));
    return lines && change({ network, lines }, context.pick);
  };

const lan = atRouter(async ({ network, lines }, pick) => {
  const [port] = lines.lan;
  if (!port) return undefined;
  // The port's present address is left out, so that there is something to change.
  const ip = pick(['192.168.50.1', '192.168.60.1', ...TAKEN_ADDRESSES].filter((one) => one !== port.ip));
  const edits = changedLans(lines, { [port.lanName]: { name: `${port.name}`, ip, mask: '255.255.255.0' } });
  if (lanEditFault(lines, edits, undefined, await readVlanRanges(network))) return undefined;
  const save = () =>
    saveRouterLans({ network, router: lines.router, seenPorts: lines.lan, formerRanges: {} }, edits, ip);
  // VLAN 1 is in `moves`, because its addresses are meant to change with the port's.
  return { description: `address ${ip}`, about: [], moves: [1], save };
});

const line = atRouter(async ({ network, lines }) => {
  const [firstLine] = lines.wan;
  if (!firstLine) return undefined;
  // All lines get an entry, not only the changed one, because `routerFault` judges them together.
  const entries = Object.fromEntries(lines.wan.map((otherLine) => [otherLine.name, entryOf(otherLine)]));
  const fixed = { proto: 'static', ip: '10.9.9.2', mask: '255.255.255.0', gateway: '10.9.9.1', dns: '9.9.9.9' };
  // A static line changes to DHCP, and any other to the fixed address.
  const kind = firstLine.config?.proto === 'static' ? { proto: 'dhcp' } : fixed;
  const changed = changedLines(lines, { ...entries, [firstLine.name]: { ...entries[firstLine.name], ...kind } });
  if (routerFault(lines, { ...entries, ...changed })) return undefined;
  // Applies the edits to the lines that it is given when saving, with those that the form has read
  // beside them.
  const write = (current: Pick<RouterLines, 'wan'>) => {
    const wanConfigMap = editCurrentLines(current.wan, lines.wan, changed);
    return configKovNetwork(lines.router, { wanConfigMap, wanRouteList: [{ wan: lines.wan, expand: false }] });
  };
  // The last function tells from the router's lines whether the edits are in place.
  const save = () => changeRouter(network, lines.router, write, (current) => hasEntries(current, changed));
  return { description: `the line is ${kind.proto}`, about: [], save };
});

export const router: Changes = { 'tools.lan': lan, 'tools.lines': line };
