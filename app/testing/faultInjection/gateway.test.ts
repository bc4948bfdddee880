import { readGatewaySettings, saveGateway } from '#/features/netSettings/gateway/gatewayConfig';
import { lanFormOf, withMovedStart } from '#/features/netSettings/gateway/lanForm';
import { editsOf, linesFormOf, withCount } from '#/features/netSettings/gateway/linesForm';
import { saveFirstLine } from '#/features/netSettings/gateway/saveFirstLine';
import { type FormerLans, saveLan } from '#/features/netSettings/gateway/saveLan';
import type { Button, Sim } from './Change';
import { testEveryCut } from './everyCut';
import { deviceOf, HOTEL, openNetwork } from './places';

const readLines = async (sim: Sim, fromNimbo: boolean) => {
  const target = { network: await openNetwork(sim, HOTEL, fromNimbo), fromNimbo };
  const { network, mllb, route_db } = await readGatewaySettings(target, ['network', 'mllb', 'route_db']);
  return { place: target, before: linesFormOf(network, mllb, route_db) };
};

const addLine = async (sim: Sim, fromNimbo: boolean): Promise<Button> => {
  const { place, before } = await readLines(sim, fromNimbo);
  return () => saveGateway(place, editsOf(withCount(before, 2), before, true));
};

const fixAddress = async (sim: Sim, fromNimbo: boolean): Promise<Button> => {
  const { place, before } = await readLines(sim, fromNimbo);
  const [line = {}] = before.lines;
  const fixed = { proto: 'static', ip: '10.9.9.2', mask: '255.255.255.0', gateway: '10.9.9.1', dns: '1.1.1.1' };
  return () => saveFirstLine(place, { ...line, ...fixed }, line, true);
};

/** Moves a gateway that isn't the network's main device, and so has to be found at its own address. */
const moveGateway = async (sim: Sim): Promise<Button> => {
  const network = await openNetwork(sim, HOTEL, false);
  const place = { network: { ...network, mainDeviceSn: deviceOf(sim, HOTEL, 'FEP').serialNumber }, fromNimbo: false };
  const before = lanFormOf((await readGatewaySettings(place, ['network'])).network.lan?.[0]);
  const ip = '192.168.222.1';
  const form = withMovedStart({ ...before, ip }, before);
  return () => saveLan(place, form, before, []);
};

/** Moves a local network whose speed limit contains its addresses. */
const moveLan = async (sim: Sim): Promise<Button> => {
  const target = { network: await openNetwork(sim, HOTEL, true), fromNimbo: true };
  const before = lanFormOf((await readGatewaySettings(target, ['network'])).network.lan?.[0]);
  const hotel = sim.world.networks.find(({ lnid }) => lnid === HOTEL);
  const limit = { comment: 'HarborView-Staff', ipStart: before.start, ipEnd: before.start.replace(/\d+$/, '254') };
  Object.assign(hotel?.documents ?? {}, { flowPolicies: [{ ...limit, isEnable: true, maxAllDownRate: 20000 }] });
  const form = withMovedStart({ ...before, ip: '192.168.222.1' }, before);
  const former: FormerLans = [];
  return () => saveLan(target, form, before, former);
};

testEveryCut({
  'a gateway moves to another address on site': {
    open: moveGateway,
    // The user is told to check. The simulator makes up the lines' bandwidth when the limits are first read.
    harmless: /see whether it has moved|flowctrl is nothing/,
  },
  'the local network gets other addresses': { open: moveLan },
  'an Internet line is added on site': { open: (sim) => addLine(sim, false) },
  'an Internet line is added': { open: (sim) => addLine(sim, true) },
  'the Internet line gets a fixed address': { open: (sim) => fixAddress(sim, true) },
  'the Internet line gets a fixed address on site': { open: (sim) => fixAddress(sim, false) },
});
