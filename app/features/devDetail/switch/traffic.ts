import { bytesText } from '#/core/helpers/data';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import { getUplinkPort, interfaceflow } from '#/services/switch/cloud/ports';
import { loqGetPortListStat } from '#/services/switch/loq/loqPorts';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { loqGetPortListStatFep } from '#/services/switch/webApi/switchReads';
import { byPort, type Step } from './step';
import { ofCloud } from './switchInUse';

/** Mbps, such as "0.46". */
const rate = (bits = 0) => `${Math.round(bits / 1e4) / 100}`;

const volume = (bytes = 0) => bytesText(bytes);

/** "GigabitEthernet 5" as it stands in a port's alias: "Gi5". */
const shortName = (name: string) =>
  name.replace(
    /^(FortyGigabitEthernet|TenGigabitEthernet|dialer|GigabitEthernet|AggregatePort|FastEthernet) ?/,
    (word) => word.slice(0, 2),
  );

/** The cloud counts rates in kilobytes. */
const BITS_PER_KILOBYTE = 8000;

/** The cloud counts from the view of the device on the port: sent and received change places, except at the uplink. */
export const readCloudTraffic: Step = async (device, { slots }) => {
  const { network, item } = device;
  const ports = portObjChangeToArray(slots);
  const sn = item.serialNumber;
  const query = { buildingId: network.nimboGroupId ?? '', sn, interfaceShorts: ports.map(({ alias }) => alias) };
  const reply = await ofCloud(device, () => interfaceflow(query));
  if (!reply.success) return {};
  const uplink = await ofCloud(device, () => getUplinkPort(sn));
  const flows = new Map((reply.data ?? []).map((flow) => [shortName(flow.interfaceName), flow]));
  const facts = ({ alias, isUplink, uplink: isOut }: SwitchPort): Partial<SwitchPort> => {
    const { upRate = 0, downRate = 0, output = 0, input = 0 } = flows.get(alias) ?? {};
    const isWayOut = isOut || isUplink === 'true';
    const [sent, received] = isWayOut ? [upRate, downRate] : [downRate, upRate];
    const [out, into] = isWayOut ? [output, input] : [input, output];
    const rates =
      isWayOut && uplink.success
        ? { outBits: rate(uplink.data?.outputRateBits), inBits: rate(uplink.data?.inputRateBits) }
        : { outBits: rate(sent * BITS_PER_KILOBYTE), inBits: rate(received * BITS_PER_KILOBYTE) };
    return { ...rates, output: volume(out), inFlow: volume(into) };
  };
  return { traffic: byPort(ports, ({ port }) => port, facts) };
};

export const readSiteTraffic: Step = async ({ item, isLoq }) => {
  const { ip = '', kestroUserToken = '' } = item;
  const { code, data } = await (isLoq ? loqGetPortListStat : loqGetPortListStatFep)(ip, kestroUserToken);
  if (code !== 0 || !data?.length) return { traffic: {} };
  return {
    traffic: byPort(
      data,
      ({ port }) => Number(port),
      ({ txSpeed, rxSpeed, txBytes, rxBytes, txGood, rxGood }) => ({
        outBits: rate(txSpeed),
        inBits: rate(rxSpeed),
        output: volume(txBytes),
        inFlow: volume(rxBytes),
        totalOutputBytes: txGood,
        totalInputBytes: rxGood,
      }),
    ),
  };
};
