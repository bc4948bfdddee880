import { readGateway, saveGateway } from '#/features/netSettings/gateway/gatewayConfig';
import { editsOf, linesFormOf, withCount } from '#/features/netSettings/gateway/linesForm';
import { saveFirstLine } from '#/features/netSettings/gateway/saveFirstLine';
import type { Button, Sim } from './Change';
import { testEveryCut } from './everyCut';
import { HOTEL, openNetwork } from './places';

const readLines = async (sim: Sim, fromNimbo: boolean) => {
  const place = { network: await openNetwork(sim, HOTEL, fromNimbo), fromNimbo };
  const { network, mllb, route_db } = await readGateway(place, ['network', 'mllb', 'route_db']);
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

testEveryCut({
  'an Internet line is added on site': { open: (sim) => addLine(sim, false) },
  'an Internet line is added': { open: (sim) => addLine(sim, true) },
  'the Internet line gets a fixed address': { open: (sim) => fixAddress(sim, true) },
  'the Internet line gets a fixed address on site': { open: (sim) => fixAddress(sim, false) },
});
