import type { NetworkData } from '#/model/create/types';
import { checkWanLines } from '#/model/wan/checkWanLines';
import { getWanRouteList } from '#/model/wan/gatewayLines';
import type { WanConfig } from '#/model/wan/WanConfig';
import { chooseLine, firstLines, type Lines, linesInUse } from './lines';

const pppoe = { proto: 'pppoe', username: 'site@isp', password: 'pw' };
const gateway = (wanConfig: WanConfig[]) => {
  const [firstRoute, ...otherRoutes] = getWanRouteList(3);
  const wan = { wanConfig, wanRouteList: [{ ...firstRoute, expand: true }, ...otherRoutes] };
  return { routeDevice: { productClass: 'VU32' }, wan } as unknown as NetworkData;
};
const router = (...protos: string[]) => {
  const wanConfig = protos.map((proto, i) => ({ ...pppoe, proto, wanName: `WAN${i}` }));
  const lines = wanConfig.map((config) => ({ name: config.wanName, expand: config.proto !== 'none', config }));
  const routeDevice = { productClass: 'KOV200-P', softwareVersion: 'KUMA KOV_3.0(1)B31P2' };
  return { routeDevice, wan: { wanConfig, wanRouteList: [{ wan: lines, expand: false }] } } as unknown as NetworkData;
};
const protosOf = ({ entered }: Lines) => Object.entries(entered).map(([name, { proto }]) => `${name} ${proto}`);
const isChanged = (lines: Lines, { wan }: NetworkData, isKept?: (line: string) => boolean) =>
  checkWanLines(linesInUse(lines), { wanConfigMap: lines.entered }, wan?.wanConfig, isKept).isConfigChange;

test('a gateway begins with the lines that it has', () => {
  const set = [
    { ...pppoe, wanName: 'WAN0', tag: '1', vlanid: '7' },
    { proto: 'dhcp', wanName: 'WAN1' },
  ];
  const first = firstLines(gateway(set));
  expect(first.entered.WAN0).toMatchObject({ user: 'site@isp', vlanTagging: true, vlanId: '7' });
  expect(protosOf(first)).toEqual(['WAN0 pppoe', 'WAN1 dhcp']);
  expect(isChanged(first, gateway(set))).toBe(false);
  const fewer = chooseLine(first, 0);
  expect(linesInUse(fewer)).toEqual(['WAN0']);
  expect(isChanged(fewer, gateway(set))).toBe(true);
});

test('after an attempt that broke off, the form has what the user entered for it', () => {
  const entered = { WAN0: { proto: 'pppoe', user: 'site@isp', password: 'pw' }, WAN1: { proto: 'dhcp' } };
  const afterFailure = (network: NetworkData, enteredLines: Lines['entered']) =>
    firstLines({ ...network, networkToJoin: { enteredLines } as NetworkData['networkToJoin'] });
  const gatewayLines = afterFailure(gateway([{ proto: 'dhcp', wanName: 'WAN0' }]), entered);
  expect([linesInUse(gatewayLines), gatewayLines.entered]).toEqual([['WAN0', 'WAN1'], entered]);
  const switchedLines = { WAN0: { proto: 'none' }, WAN1: { ...entered.WAN0 } };
  const routerLines = afterFailure(router('dhcp', 'none'), switchedLines);
  expect([linesInUse(routerLines), routerLines.entered]).toEqual([['WAN1'], switchedLines]);
});

test.each([
  ['as many lines as the gateway offers', ['dhcp', 'static']],
  ['more than it offers', ['pppoe', 'dhcp', 'dhcp', 'dhcp']],
  ['a line of another kind', ['none']],
])('from afar only what the user changes is set: %s', (_, protos) => {
  const foundNetwork = gateway(protos.map((proto, i) => ({ ...pppoe, proto, wanName: `WAN${i}` })));
  const lines = firstLines(foundNetwork, true);
  const isKept = (name: string) => !lines.entered[name];
  expect(linesInUse(lines)).toEqual(protos.map((_, i) => `WAN${i}`));
  expect([lines.entered, isChanged(lines, foundNetwork, isKept)]).toEqual([{}, false]);
  lines.entered.WAN0 = { proto: 'pppoe', user: 'site@isp', password: 'new' };
  expect(isChanged(lines, foundNetwork, isKept)).toBe(true);
});

test("a router's ports begin as they are, and are switched one by one", () => {
  const foundNetwork = router('pppoe', 'none');
  const first = firstLines(foundNetwork);
  expect(protosOf(first)).toEqual(['WAN0 pppoe']);
  expect(isChanged(first, foundNetwork)).toBe(false);
  const both = chooseLine(first, 1);
  expect(protosOf(both)).toEqual(['WAN0 pppoe', 'WAN1 dhcp']);
  const second = chooseLine(both, 0);
  expect(linesInUse(second)).toEqual(['WAN1']);
  expect(second.entered.WAN0).toMatchObject({ proto: 'none' });
  expect(isChanged(second, foundNetwork)).toBe(true);
  expect(linesInUse(firstLines(router('none')))).toEqual(['WAN0']);
});
