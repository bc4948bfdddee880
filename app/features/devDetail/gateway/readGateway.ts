import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { bitsOf, type Rate } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import { askByRelay } from '#/model/cloud/relay';
import { atDevice } from '#/model/onSite/deviceSession';
import { kestroGetWanUrl } from '#/model/onSite/wan';
import { triggerGwIntfInfo } from '#/services/cloud/gateway';
import { callInTenant } from '#/services/cloud/tenants';
import type { DeviceData, Host, Sid } from '#/services/device/deviceCommand';
import { kestroVuPoeInfo, kestroVuPortInfo, type PoeState, type PortState } from '#/services/device/ports';
import type { WanLanConfig } from '#/services/device/wanLan';
import { kestroGetWanFlow } from '#/services/device/wanLines';
import type { DevicePage } from '../common/devicePage';
import { gatewayPort, type ShownPort } from './ports';
import { readGatewayVlans, vlanPieces } from './vlans';

/** Apart from the ports, what can't be read is undefined. */
export type Gateway = {
  ports: ShownPort[];
  /** Watts, as the device writes them. */
  poe?: { used: string; left: string };
  rates?: (Rate & { name: string })[];
  config?: WanLanConfig;
};

type Answers = { ports?: { List?: PortState[] }; poe?: PoeState; flow?: DeviceData; config?: WanLanConfig };

// Keep the exact texts, with their blanks: the answers are found by them.
const commands = [
  'dev_sta get -m port_status ',
  `dev_sta get -m poe ' {"func":"json_info"}' `,
  `dev_sta get -m flow ' {"func":"interface_info"}' `,
  'dev_config get -m network',
];

const readInCloud = async ({ network, item }: DevicePage): Promise<Answers> => {
  const { isTolvarDemo, gwLayerDevices } = network;
  const gateway = gwLayerDevices?.[0]?.serialNumber;
  if (gateway && !isTolvarDemo) void callInTenant(network, () => triggerGwIntfInfo(gateway));
  const answers = await askByRelay(network, item.serialNumber, commands);
  const [ports, poe, flow, config] = answers.map((answer) => answer?.rsp || undefined);
  return { ports, poe, flow, config };
};

/** Returns undefined after a failure, because the ports can be shown without the rest. */
const orUndefined = <T>(reading: Promise<T>) =>
  reading.catch((error) => {
    console.log('the gateway did not tell all', error);
    return undefined;
  });

const readOnSite = async (host: Host, sid: Sid): Promise<Answers> => ({
  ports: (await ensureSuccess(kestroVuPortInfo(host, sid))).data,
  poe: (await kestroVuPoeInfo(host, sid)).data,
  flow: await orUndefined(kestroGetWanFlow(host, sid)),
  config: await orUndefined(kestroGetWanUrl(host, sid)),
});

const ratesOf = (lines: Record<string, Record<'up' | 'down', string>>) =>
  Object.entries(lines).map(([name, { up, down }]) => ({ name, up: bitsOf(up), down: bitsOf(down) }));

/**
 * Reads a gateway's ports with their power and VLANs, and the rates and settings of its Internet lines: through the
 * cloud (`fromNimbo`), or from the gateway itself. Throws only if the ports can't be read.
 */
export const readGatewayState = async (page: DevicePage): Promise<Gateway> => {
  const { ports, poe, flow, config } = await (page.fromNimbo ? readInCloud(page) : atDevice(page, readOnSite));
  if (!ports) throw new Error(I18n.t('netInfo.getDataFailTryAgain'));
  const portList = ports.List ?? [];
  const powerState = poe?.data?.[0];
  const vlans = vlanPieces(portList, await readGatewayVlans(page));
  return {
    ports: portList.map((port, position) => ({
      ...gatewayPort(port, powerState?.portInfo?.[position]?.power),
      vlan: vlans.find(({ index }) => index === position),
    })),
    poe: powerState && { used: powerState.totalConsumptionPower, left: powerState.totalRemainPower },
    // Some answers have the lines one level higher.
    rates: flow && ratesOf(flow.data ?? flow),
    config,
  };
};
