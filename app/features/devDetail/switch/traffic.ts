import { bytesText } from '#/core/helpers/data';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import { getUplinkPort, interfaceflow } from '#/services/switch/cloud/ports';
import { loqGetPortListStat } from '#/services/switch/loq/loqPorts';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { loqGetPortListStatFep } from '#/services/switch/webApi/switchReads';
import { byPort, type Step } from './step';
import { ofCloud } from './switchInUse';

/** Returns a rate in Mbps, such as "0.46". */
const megabits = (bits = 0) => `${Math.round(bits / 1e4) / 100}`;

const volumeText = (bytes = 0) => bytesText(bytes);

/** "GigabitEthernet 5" as it stands in a port's alias: "Gi5". */
const shortName = (name: string) =>
  name.replace(
    /^(FortyGigabitEthernet|TenGigabitEthernet|dialer|GigabitEthernet|AggregatePort|FastEthernet) ?/,
    (word) => word.slice(0, 2),
  );

/** The cloud counts rates in kilobytes. */
const BITS_PER_KILOBYTE = 8000;

/**
 * Reads through the cloud what the ports send and receive. The uplink's rates have a request of their own.
 * Returns {} if the traffic can't be read.
 */
export const readCloudTraffic: Step = async (device, { slots }) => {
  const { network, item } = device;
  const ports = portObjChangeToArray(slots);
  const sn = item.serialNumber;
  const query = { buildingId: network.nimboGroupId ?? '', sn, interfaceShorts: ports.map(({ alias }) => alias) };
  const reply = await ofCloud(device, () => interfaceflow(query));
  if (!reply.success) return {};
  const uplinkReply = await ofCloud(device, () => getUplinkPort(sn));
  const flows = new Map((reply.data ?? []).map((flow) => [shortName(flow.interfaceName), flow]));

  /**
   * Returns what a port sends (`outBits`, `output`) and receives (`inBits`, `inFlow`): rates in Mbps, and volumes as
   * texts.
   */
  const trafficOf = ({ alias, isUplink, uplink }: SwitchPort): Partial<SwitchPort> => {
    const { upRate = 0, downRate = 0, output = 0, input = 0 } = flows.get(alias) ?? {};
    const isUplinkPort = uplink || isUplink === 'true';
    // The cloud counts from the view of the device on the port, except at the uplink.
    const sent = isUplinkPort ? { rate: upRate, bytes: output } : { rate: downRate, bytes: input };
    const received = isUplinkPort ? { rate: downRate, bytes: input } : { rate: upRate, bytes: output };
    const volumes = { output: volumeText(sent.bytes), inFlow: volumeText(received.bytes) };
    if (isUplinkPort && uplinkReply.success) {
      const { outputRateBits, inputRateBits } = uplinkReply.data ?? {};
      return { outBits: megabits(outputRateBits), inBits: megabits(inputRateBits), ...volumes };
    }
    return {
      outBits: megabits(sent.rate * BITS_PER_KILOBYTE),
      inBits: megabits(received.rate * BITS_PER_KILOBYTE),
      ...volumes,
    };
  };
  return { traffic: byPort(ports, ({ port }) => port, trafficOf) };
};

/**
 * Reads from the switch itself what its ports send and receive. Returns no traffic if that can't be read. Smart
 * switches (`isLoq`) and managed ones have different requests.
 */
export const readSiteTraffic: Step = async ({ item, isLoq }) => {
  const { ip = '', kestroUserToken = '' } = item;
  const { code, data } = await (isLoq ? loqGetPortListStat : loqGetPortListStatFep)(ip, kestroUserToken);
  if (code !== 0 || !data?.length) return { traffic: {} };
  return {
    traffic: byPort(
      data,
      ({ port }) => Number(port),
      ({ txSpeed, rxSpeed, txBytes, rxBytes, txGood, rxGood }) => ({
        outBits: megabits(txSpeed),
        inBits: megabits(rxSpeed),
        output: volumeText(txBytes),
        inFlow: volumeText(rxBytes),
        totalOutputBytes: txGood,
        totalInputBytes: rxGood,
      }),
    ),
  };
};
