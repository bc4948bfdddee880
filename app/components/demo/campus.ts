/*
 * Builds an invented network tree from the access points upwards: points go into switches,
 * switches into cores, cores into the gateway. Nothing is random, so the same arguments and
 * language give the same tree.
 */
import type { TopoNode } from '#/services/cloud/topology';
import { words } from './words';

/**
 * The digits of the serial number decide the state, so the same devices are offline each time:
 * QKKIV143 gives 143 % 53 = 37 and is OFF, while QKFEP1000 gives 46 and is ON.
 */
const node = (deviceType: string, productClass: string, name: string, deviceSn: string, children: TopoNode[] = []) => ({
  name,
  deviceType,
  productClass,
  deviceSn,
  onlineStatus: Number(deviceSn.replace(/\D/g, '')) % 53 === 37 ? 'OFF' : 'ON',
  children,
});

/** A campus: a gateway, two core switches, and access switches with 48 access points each. */
export const campus = (switches: number, points = 48): TopoNode => {
  const place = points < 48 ? words('Meeting room ', '二楼会议室 ') : '';
  const access = Array.from({ length: switches }, (_, at) => {
    // Five houses share a letter: switch 0 is A1, switch 7 is B3.
    const house = `${String.fromCharCode(65 + Math.floor(at / 5))}${(at % 5) + 1}`;
    // Twelve rooms make a floor: room 13 is number 202. Serial numbers leave 100 places per
    // switch, so more points than that would repeat some.
    const rooms = Array.from({ length: points }, (_, room) =>
      node(
        'KIV',
        room % 7 ? 'KIV40' : 'KIV60',
        `${place}${house}-${100 * (1 + Math.floor(room / 12)) + (room % 12) + 1}`,
        `QKKIV${at * 100 + room}`,
      ),
    );
    return node('FEP', 'FEP248-P', `${words('Switch', '交换机')} ${house}`, `QKFEP${1000 + at}`, rooms);
  });
  // With an odd number, the first core gets the extra switch. With a single switch the second half
  // is empty, and the filter below drops that core.
  const half = Math.ceil(access.length / 2);
  const cores = [access.slice(0, half), access.slice(half)]
    .filter((part) => part.length)
    .map((part, at) => node('SWITCH', 'TAZ548', `${words('Core', '核心')} ${at + 1}`, `QKTAZ${at + 1}`, part));
  const gateway = node('VUX', 'VU60W', words('Gateway', '网关'), 'QKVUX1', cores);
  return { name: 'Internet', deviceType: 'OUT', deviceSn: 'OUT', onlineStatus: 'ON', children: [gateway] };
};
