import { ensureSuccess, unlessRefused } from '#/core/changes/ensureSuccess';
import { loqPortListMap, type PanelPort } from '#/model/catalog/models';
import { type LoqPort, readLoqPorts, readLoqUplink, speedCodes } from '#/services/switch/loq/loqPorts';
import { failureOf, isPort, type PanelSocket, type SwitchPort, type SwitchSlot } from '#/services/switch/SwitchPort';

const yes = (isTrue: boolean) => (isTrue ? 'true' : 'false');

/** Whether the port supplies power. */
const poeStatusOf = ({ pFault, pStatus }: LoqPort, hasPoe: boolean) => {
  if (!hasPoe) return 'Unsupport';
  if (pFault) return 'Erroneous';
  return pStatus === 1 ? 'On' : 'Off';
};

/** Converts what a smart switch reports about a port to what screens show. */
const toPort = (entry: LoqPort, { name: portName, poe }: NonNullable<PanelPort>, isUplink: boolean): SwitchPort => {
  const port = Number(entry.port);
  const order = port + 1;
  const configuredRate = speedCodes[entry.dup_c];
  const currentRate = speedCodes[entry.dup_r];
  return {
    port,
    order,
    name: `Port ${order}`,
    alias: `Port ${order}`,
    portName,
    enable: yes(entry.enable === 1),
    status: entry.status === 1 ? 'Up' : 'Down',
    loopState: !!entry.loop,
    speedConf: configuredRate?.speed,
    speed: currentRate?.speed,
    duplexMode: configuredRate?.duplex,
    duplexModeCurrent: currentRate?.duplex,
    flowCtl: entry.fc_c,
    isUplink: yes(isUplink),
    uplink: isUplink,
    upRate: entry.txSpeed,
    downRate: entry.rxSpeed,
    input: entry.rxBytes,
    output: entry.txBytes,
    txPackage: entry.txGood,
    rxPackage: entry.rxGood,
    poeAdminStatus: entry.pEnable === 1 ? 'On' : 'Off',
    pFault: entry.pFault,
    poeStatus: poeStatusOf(entry, poe),
    powerUsed: poe ? entry.pPower : 0,
    type: entry.vid.length > 1 ? 'Trunk' : 'Access',
    vlan: entry.pvid,
    vlanList: entry.vid,
  };
};

const numberOf = (name: string) => Number(/\d+/.exec(name)?.[0]);

/** For a model that isn't known: its ports in one row, as they come. */
const plainPanel = (ports: LoqPort[]): PanelPort[][] => [
  ports.map(({ port }) => ({ name: `Gi${Number(port) + 1}`, poe: true })),
];

type LoqPanel = {
  code: number;
  msg: string;
  isUnanswered?: true;
  data?: SwitchSlot[];
  updateTime?: number;
  /** No port is marked as the uplink, because it could not be read. */
  isUplinkUnread?: true;
};

/** Reads on site the ports on the front of a smart switch, with their state and settings. */
export const getLoqPortInfoList = async (host: string, token: string, model: string): Promise<LoqPanel> => {
  const reply = await readLoqPorts(host, token);
  const { code, msg, data: ports } = reply;
  if (code !== 0 || !ports) return { ...failureOf(reply), code: code || -1 };
  // If the switch refuses this, it has no uplink. After any other error, that is unknown.
  const uplink = await unlessRefused(() => ensureSuccess(readLoqUplink(host, token))).catch(() => ({
    data: undefined,
  }));
  const isUplinkUnread = !!uplink && !uplink.data;
  const uplinkPort = uplink?.data && Number(uplink.data.port);
  const toSocket = (panelPort: PanelPort, portLine: number): PanelSocket => {
    const entry = panelPort && ports.find(({ port }) => Number(port) + 1 === numberOf(panelPort.name));
    return entry ? { ...toPort(entry, panelPort, Number(entry.port) === uplinkPort), portLine } : {};
  };
  const rows = loqPortListMap[model]?.ports ?? plainPanel(ports);
  const data = rows.map((row, portLine) => row.map((panelPort) => toSocket(panelPort, portLine)));
  const slots = [{ slot: '1', status: 'ON', data }];
  return { code, msg, data: slots, updateTime: Date.now(), ...(isUplinkUnread && { isUplinkUnread }) };
};

/** Reads one port, counted from 0. */
export const getLoqPortInfo = async (host: string, token: string, model: string, port: number) => {
  const panel = await getLoqPortInfoList(host, token, model);
  const { code, msg, data } = panel;
  if (code !== 0) return failureOf(panel);
  const sockets = data?.flatMap((slot) => slot.data.flat());
  return { code, msg, data: sockets?.find((socket) => isPort(socket) && socket.port === port) ?? null };
};
