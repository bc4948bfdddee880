import { INNER_VLAN } from './sceneDefaults';

/** A VLAN of the gateway with a mark for each LAN port: "-1" untagged, "1" tagged, "0" no member. */
type PortVlanRow = { vlanid: string; port: string[] };

type LanPlan = {
  /** The role of the port that carries the wired business. */
  linePortNum?: number;
  lineVlan?: number | string;
  /** A smart switch hangs on the gateway: it divides the VLANs. */
  hasLoq?: boolean;
  iptvVlan?: number | string;
  isOpenIPTV?: boolean;
};

const IPTV_ROLE = 2;
const inRange = (vlan: number) => vlan >= 2 && vlan <= 4089;

/**
 * The gateway's table of port VLANs for a scene. `roles`: what each LAN port is for, `kept`: the VLANs that remain, `places`:
 * where the LAN ports stand in the table, `own`: the VLANs of the scene's own wired business.
 */
export const configPortVlan = (
  plan: LanPlan,
  table: { list: PortVlanRow[] },
  roles: number[],
  kept: { vlanid: number | string }[],
  places: number[],
  own: (number | string)[] = [plan.lineVlan ?? ''],
): { list: PortVlanRow[] } => {
  const { linePortNum = 1, hasLoq, isOpenIPTV } = plan;
  const lineVlan = `${plan.lineVlan ?? ''}`;
  const iptvVlan = `${plan.iptvVlan ?? ''}`;
  const isKept = new Set(kept.map(({ vlanid }) => `${vlanid}`));
  const nowhere = () => roles.map(() => '0');
  const isLinePort = (role: number) => !hasLoq && role === linePortNum;
  const isIptvPort = (role: number) => !!isOpenIPTV && role === IPTV_ROLE;

  const markOf = (vlanid: string, role: number, before: string): string => {
    if (isIptvPort(role) && vlanid === iptvVlan) return '-1';
    if (vlanid === lineVlan) return isLinePort(role) ? '-1' : '1';
    if (own.some((vlan) => `${vlan}` === vlanid) && vlanid === iptvVlan) return before;
    if (isLinePort(role) || isIptvPort(role)) return vlanid === '1' ? '0' : '1';
    if (role >= 1) return before;
    if (vlanid === `${INNER_VLAN}`) return '-1';
    return inRange(Number(vlanid)) ? '1' : before;
  };

  const known = new Set(table.list.map(({ vlanid }) => `${vlanid}`));
  const missing = [...isKept].filter((vlanid) => !known.has(vlanid)).map((vlanid) => ({ vlanid, port: nowhere() }));
  const list = [...table.list, ...missing]
    .filter(({ vlanid }) => isKept.has(`${vlanid}`) || !inRange(Number(vlanid)))
    .map(({ vlanid, port }) => {
      const marks = [...port];
      for (const [i, role] of roles.entries()) {
        const place = places[i] ?? i;
        marks[place] = markOf(`${vlanid}`, role, marks[place] ?? '0');
      }
      return { vlanid: `${vlanid}`, port: marks };
    });
  if (hasLoq || !lineVlan || known.has(lineVlan) || isKept.has(lineVlan)) return { list };
  return { list: [...list, { vlanid: lineVlan, port: roles.map((role) => (role === linePortNum ? '-1' : '0')) }] };
};
