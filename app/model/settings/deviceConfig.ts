import { readModifyWrite } from '#/core/changes/readModifyWrite';
import { I18n } from '#/core/text/I18n';
import { askByRelay, changeByRelay, type Echo } from '#/model/cloud/relay';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { untilItAnswers } from '#/model/wan/gatewayLines';
import { devCommands, settingLine } from '#/services/cloud/devCommands';
import { DeviceError, hasSessionEnded, isRefusal } from '#/services/device/DeviceError';
import { dataOf, type Host, type Sid } from '#/services/device/deviceCommand';
import { type FlowControl, kestroGetFlowCtrl, kestroSetWanFlowCtrl } from '#/services/device/flowControl';
import {
  kestroGetWanMllbConfig,
  kestroGetWanRouteDbConfig,
  kestroSetWanMllbConfig,
  kestroSetWanRouteDbConfig,
  type LineBalancing,
  type ProviderRoutes,
} from '#/services/device/lineBalancing';
import { stamp } from '#/services/device/stamp';
import { kestroGetWanTagSkill, readPorts, type WanLanConfig, writePorts } from '#/services/device/wanLan';
import { kestroGetDefaultWanNumberCap, kestroGetWanNumberCap } from '#/services/device/wanLines';
import { kestroGetWirelessUrl, type WirelessConfig } from '#/services/device/wireless';

export type ConfigDevice = { sn?: string; host: Host; sid: Sid };

export const mainDeviceOf = ({ mainDeviceSn, kestroUserToken }: NetworkRecord): ConfigDevice => ({
  sn: mainDeviceSn,
  host: undefined,
  sid: kestroUserToken,
});

/** Returns the network's first gateway, or its main device if it has none. These may be two devices. */
export const gatewayOf = (network: NetworkRecord): ConfigDevice => {
  const gateway = network.gwLayerDevices?.[0];
  if (!gateway || gateway.serialNumber === network.mainDeviceSn) return mainDeviceOf(network);
  return { sn: gateway.serialNumber, host: gateway.localIp, sid: gateway.kestroSid };
};

/** The documents that can be written. */
type Settings = {
  network: WanLanConfig;
  /** Which provider's addresses go over which line, and how the rest is shared. */
  route_db: ProviderRoutes;
  mllb: LineBalancing;
  flowctrl: FlowControl;
};

type Documents = Settings & {
  wireless: WirelessConfig;
  /** Whether the WAN line can be tagged with a VLAN. */
  wantag: boolean;
  /** How many Internet lines there may be. */
  mostLines: number;
  /** How many Internet lines there are at least. */
  fewestLines: number;
};

const documentOf = ({ rsp }: Echo) => rsp || undefined;
const countIn = (field: string) => (echo: Echo) => Number(echo.rsp?.[field]) || 1;

/** How a document is read. */
type Reader<T> = {
  /** The command line for the cloud's relay. */
  line: string;
  /** Returns what the line's echo says, or undefined if it says nothing. */
  from: (echo: Echo) => T | undefined;
  onSite: (host: Host, sid: Sid) => Promise<T>;
};

/** Every device has ports. Writing back a document without any would delete them. */
const hasPorts = ({ wan, lan }: WanLanConfig) => !!(wan ?? lan);

const readPortsOnSite = async (host: Host, sid: Sid) => {
  const ports = await readPorts(host, sid);
  if (!hasPorts(ports)) throw new Error(I18n.t('utils.notGetWanPortInfoTip'));
  return ports;
};

const readers: { [M in keyof Documents]: Reader<Documents[M]> } = {
  network: {
    line: devCommands.getWanLan,
    from: ({ rsp }) => (rsp && hasPorts(rsp) ? rsp : undefined),
    onSite: readPortsOnSite,
  },
  route_db: {
    line: devCommands.getRouteDb,
    // This `code` isn't a setting: it tells how the reading went.
    from: ({ rsp }) => rsp && { ...rsp, code: undefined },
    onSite: (host, sid) => dataOf(kestroGetWanRouteDbConfig(host, sid)),
  },
  mllb: {
    line: devCommands.getMllb,
    from: documentOf,
    onSite: (host, sid) => dataOf(kestroGetWanMllbConfig(host, sid)),
  },
  flowctrl: { line: devCommands.getFlowCtrl, from: documentOf, onSite: kestroGetFlowCtrl },
  wireless: { line: devCommands.getWireless, from: documentOf, onSite: kestroGetWirelessUrl },
  wantag: {
    line: devCommands.getWanTagSkill,
    from: ({ response }) => !!response?.includes('1'),
    onSite: kestroGetWanTagSkill,
  },
  mostLines: { line: devCommands.getPortSkill, from: countIn('wan_number'), onSite: kestroGetWanNumberCap },
  fewestLines: { line: devCommands.getWebSkill, from: countIn('multi_wan'), onSite: kestroGetDefaultWanNumberCap },
};

/** How a document is written. */
type Writer<T> = {
  line: string;
  /** Further fields in the relay's line. */
  more?: { func: string };
  onSite: (host: Host, sid: Sid, document: T) => Promise<unknown>;
};

/** In the order in which they are written: the Internet lines come before their settings. */
const writers: { [M in keyof Settings]: Writer<Settings[M]> } = {
  network: { line: devCommands.setWanLan, onSite: writePorts },
  route_db: {
    line: devCommands.setRouteDb,
    more: { func: 'set' },
    onSite: (...all) => dataOf(kestroSetWanRouteDbConfig(...all)),
  },
  mllb: { line: devCommands.setMllb, onSite: (...all) => dataOf(kestroSetWanMllbConfig(...all)) },
  flowctrl: { line: devCommands.setFlowCtrl, onSite: (...all) => dataOf(kestroSetWanFlowCtrl(...all)) },
};

/** Keeps the first WAN line and LAN entry on the network's record. */
const keepPorts = (network: NetworkRecord, { wan, lan }: WanLanConfig) =>
  keepOnRecord(
    network,
    {
      ...(wan?.[0] && ({ wanInfo: wan[0] } satisfies Partial<NetworkRecord>)),
      ...(lan?.[0] && ({ lanInfo: lan[0] } satisfies Partial<NetworkRecord>)),
    },
    true,
  );

const readInCloud = async (network: NetworkRecord, modules: (keyof Documents)[], { sn = '' }: ConfigDevice) => {
  const lines = modules.map((module) => readers[module].line);
  const echoes = await askByRelay(network, sn, lines);
  return modules.map((module, index) => {
    const echo = echoes[index];
    const document = echo && readers[module].from(echo);
    if (document === undefined) throw new Error(I18n.t('sceneConfig.notCommandReturned'));
    return document;
  });
};

const readOnSite = async (network: NetworkRecord, modules: (keyof Documents)[], { host, sid }: ConfigDevice) => {
  const documents = [];
  for (const module of modules) {
    const document = await readers[module].onSite(host, sid);
    if (module === 'network') await keepPorts(network, document as WanLanConfig);
    documents.push(document);
  }
  return documents;
};

/**
 * Reads settings of a gateway through the cloud or on site: of the network's own unless another device is given. Throws
 * with the text to show.
 */
export const readDeviceConfigs = async <M extends keyof Documents>(
  network: NetworkRecord,
  fromNimbo: boolean,
  modules: M[],
  device = gatewayOf(network),
): Promise<Pick<Documents, M>> => {
  const documents = await (fromNimbo ? readInCloud : readOnSite)(network, modules, device);
  return Object.fromEntries(modules.map((module, index) => [module, documents[index]])) as Pick<Documents, M>;
};

/** Each edit changes its document in place, or leaves it as it is if its change is already there. */
export type ConfigEdits = { [M in keyof Settings]?: (document: Settings[M]) => void };

type ChangedDocument = { module: keyof Settings; document: object };

const stamps = ['configId', 'configTime', 'currentTime'];

const textOf = (documents: unknown) =>
  JSON.stringify(documents, (name, value) => {
    if (stamps.includes(name)) return undefined;
    return typeof value === 'number' ? `${value}` : value;
  });

const isSame = (documents: unknown, otherDocuments: unknown) => textOf(documents) === textOf(otherDocuments);

const writeInCloud = async (network: NetworkRecord, changes: ChangedDocument[], { sn = '' }: ConfigDevice) => {
  const lines = changes.map(({ module, document }) => {
    const { line, more } = writers[module];
    return settingLine(line, { ...more, ...document });
  });
  await changeByRelay(network, sn, lines);
};

const writeOnSite = async (network: NetworkRecord, changes: ChangedDocument[], { host, sid }: ConfigDevice) => {
  for (const [index, { module, document }] of changes.entries()) {
    try {
      await writers[module].onSite(host, sid, document as never);
    } catch (error) {
      // After a new login, the rest can be written.
      if (!index || !isRefusal(error) || hasSessionEnded(error)) throw error;
      throw new DeviceError(I18n.t('createNet.partlySaved', { reason: error.message }), error.code);
    }
    if (module !== 'network') continue;
    await keepPorts(network, document as WanLanConfig);
    if (changes.length > 1) await untilItAnswers({ host, sid });
  }
};

const addressIn = ({ network }: Partial<Settings>) => network?.lan?.[0]?.ipaddr;

/** Returns the documents that differ from those `before`, each with a new time stamp if it has one. */
const changedDocuments = (before: Partial<Settings>, after: Partial<Settings>): ChangedDocument[] => {
  const changes: ChangedDocument[] = [];
  for (const module of Object.keys(writers) as (keyof Settings)[]) {
    const document = after[module];
    if (!document || isSame(document, before[module])) continue;
    if (module !== 'route_db') stamp(document);
    changes.push({ module, document });
  }
  return changes;
};

/**
 * Changes settings of a gateway, on site or through the cloud (`fromNimbo`). Reads them first, lets `edits` change
 * them, and writes only those that differ: what other users change at the same time stays. Throws an error with the
 * text to show. `isUnanswered`: no answer came, but the gateway may have made the change.
 */
export const writeDeviceConfig = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  edits: ConfigEdits,
  device = gatewayOf(network),
): Promise<{ isUnanswered: boolean }> => {
  if (fromNimbo) await demandWriting(network);
  const modules = (Object.keys(writers) as (keyof Settings)[]).filter((module) => edits[module]);
  let before: Partial<Settings> = {};
  let isUnanswered = false;
  let hasNewAddress = false;

  const read = async (): Promise<Partial<Settings>> => {
    // The phone can't reach the gateway at its old address.
    if (hasNewAddress) throw new Error(I18n.t('utils.notGetWanPortInfoTip'));
    const current = await readDeviceConfigs(network, fromNimbo, modules, device);
    // A busy device answers without its document.
    if (!modules.every((module) => current[module])) throw new Error(I18n.t('utils.deviceBusy'));
    return current;
  };
  const edit = (current: Partial<Settings>) => {
    before = current;
    const after = structuredClone(current);
    for (const module of modules) edits[module]?.(after[module] as never);
    return after;
  };
  const write = async (after: Partial<Settings>) => {
    const changes = changedDocuments(before, after);
    isUnanswered = true;
    await (fromNimbo ? writeInCloud : writeOnSite)(network, changes, device);
    isUnanswered = false;
    hasNewAddress = !fromNimbo && addressIn(after) !== addressIn(before);
  };
  try {
    await readModifyWrite({ read, write, isSame }, edit);
  } catch (error) {
    if (!isUnanswered || isRefusal(error)) throw error;
  }
  return { isUnanswered };
};
