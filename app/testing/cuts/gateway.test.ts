import { readGatewaySettings, saveGateway } from '#/features/netSettings/gateway/gatewayConfig';
import { lanFormOf, movedPool, withLan } from '#/features/netSettings/gateway/lanForm';
import { editsOf, linesFormOf, withCount } from '#/features/netSettings/gateway/linesForm';
import { saveFirstLine } from '#/features/netSettings/gateway/saveFirstLine';
import type { Button, Sim } from './Change';
import { testEveryCut } from './everyCut';
import { deviceOf, HOTEL, openNetwork } from './places';

const readLines = async (sim: Sim, fromNimbo: boolean) => {
  const place = { network: await openNetwork(sim, HOTEL, fromNimbo), fromNimbo };
  const { network, mllb, route_db } = await readGatewaySettings(place, ['network', 'mllb', 'route_db']);
  return { place, before: linesFormOf(network, mllb, route_db) };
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

/** The gateway isn't the network's main device: it is looked for at its own address. */
const moveGateway = async (sim: Sim): Promise<Button> => {
  const network = await openNetwork(sim, HOTEL, false);
  const place = { network: { ...network, mainDeviceSn: deviceOf(sim, HOTEL, 'FEP').serialNumber }, fromNimbo: false };
  const before = lanFormOf((await readGatewaySettings(place, ['network'])).network.lan?.[0]);
  const ip = '192.168.222.1';
  const form = movedPool({ ...before, ip }, before);
  return () => saveGateway(place, { network: (now) => withLan(now, form, before) }, ip);
};

testEveryCut({
  'a gateway moves to another address on site': {
    open: moveGateway,
    // He is told to look.
    harmless: /see whether it has moved/,
  },
  'an Internet line is added on site': { open: (sim) => addLine(sim, false) },
  'an Internet line is added': { open: (sim) => addLine(sim, true) },
  'the Internet line gets a fixed address': { open: (sim) => fixAddress(sim, true) },
  'the Internet line gets a fixed address on site': { open: (sim) => fixAddress(sim, false) },
});
