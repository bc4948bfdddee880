import { alertMsg } from '#/core/helpers/alertMsg';
import { overlays } from '#/core/overlays';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import * as phone from '#/platform/phone';
import { addConnectionListener, type Connection, getConnection } from '#/platform/reachability';
import { wifi } from '#/platform/wifi';
import { passwordRow } from './adminPassword';
import { type BatchCommand, batchRow } from './batch';
import { DeviceError, errorMessage, isRefusal, reworded, sessionEnded } from './DeviceError';
import { as, type DeviceData, deviceCommand, type Host, type Sid, whole } from './deviceCommand';
import {
  _kestroDevList,
  type ApEntry,
  type DevicesResult,
  fetchLoqDeviceListFromKestroUrl,
  kestroApListUrl,
  type LoqDevice,
} from './deviceLists';
import { type DeviceNetwork, mainDevice } from './deviceNetwork';
import { noAnswer } from './enrolment';
import { type FlowControl, kestroGetFlowCtrl } from './flowControl';
import type { LineBalancing } from './lineBalancing';
import { neighborRow } from './neighbors';
import type { NetworkGroup } from './networkGroup';
import { faultOfMaster, type NamedDevice } from './offlineTest';
import { ownDocument } from './ownDocument';
import { checkAndroidIp, readCurrentSsid, switchWifiAndReadSsid } from './phoneWifi';
import { stateRow, type VlanPorts, vlanRow } from './ports';
import { byBand, type RadioSettings, radios, tune } from './radio';
import { shellValue } from './shellValue';
import type { Stamps } from './stamp';
import { stamp } from './stamp';
import type { SystemInfo } from './systemInfo';
import { shellLine } from './systemShell';
import type { DeviceReply } from './transport';
import { lineOf, portsWrite, readPorts, type WanLanConfig, type WanLine, type WanSettings } from './wanLan';
import { kestroGetWireless, type Radio, type Ssid, type WirelessConfig } from './wireless';

// Nobody uses these today.

/** The state of a wireless bridge's link. */
export const sysinfo = deviceCommand((sid: Sid, second?: boolean, slow?: boolean) => ({
  sid,
  second,
  slow,
  method: 'devSta.get',
  module: 'wds_status',
  form: 'guarded',
  expired: 'utils.pleaseLoginAgain',
}));

const newRadio = (radioIndex: string, type: string, hwmode: string): Radio => ({
  radioIndex,
  type,
  channel: 'auto',
  country: 'CN',
  hwmode,
  txpower: 'auto',
  enable: 'true',
  maxSta: '64',
});

const accessOf = (ssidName: string, password = '') => ({
  ssidName,
  encryptionMode: password ? 'wpa_wpa2-psk' : 'open',
  password,
});

const newSsid = (ssidName: string, password?: string): Ssid => ({
  wlanId: '1',
  relatedRadio: '1,2',
  mode: 'ap',
  ssidEncode: 'utf-8',
  ishidden: 'false',
  enable: 'true',
  ...accessOf(ssidName, password),
  fowardType: 'bridge',
  vlanId: '1',
  bandSelectEnable: 'false',
  guest: 'false',
});

/** The document that gives a network its first SSID: the device's own, or a new one when the device has none. */
export const kestroNewWireless = async (
  network: DeviceNetwork,
  ssidName: string,
  password: string | undefined,
  time: number,
): Promise<WirelessConfig> => {
  let document = await kestroGetWireless(network);
  const { ssidList = [], radioList = [] } = document;
  const [firstSsid] = ssidList;
  if (firstSsid) {
    stamp(document, time);
    Object.assign(firstSsid, accessOf(ssidName, password));
  } else if (radioList.length) {
    const relatedRadio = radioList.length === 1 ? '1' : '1, 2';
    document.ssidList = [{ ...newSsid(ssidName, password), relatedRadio }];
  } else {
    document = stamp(
      {
        version: '1.0.0',
        networkId: network.lnid,
        groupId: network.lgid,
        apIsolate: 'false',
        ssidIsolate: 'false',
        radioList: [newRadio('1', '2.4G', '11ng'), newRadio('2', '5G', '11ac')],
        ssidList: [newSsid(ssidName, password)],
      },
      time,
    );
  }
  if (password === undefined) delete document.ssidList?.[0]?.password;
  return document;
};

/** The SSID as the phone reports it. It may be empty or contain "unknown ssid". */
export const getSSID = () => wifi.getSSID();

/** "permitting" while the system asks the user, "reject" after a refusal. */
export const getLocationPermission = () => phone.getLocationPermission();

export const checkAndroidSsidConnect = async () => {
  const ssid = await readCurrentSsid();
  return { isConnect: !!ssid, connectSsid: ssid || null };
};

export const checkIosSsidConnect = checkAndroidSsidConnect;

export const checkIosIp = checkAndroidIp;

export const wifiSsidLinkCheckIos = async (ssid: string) => !!ssid && (await readCurrentSsid()) === ssid;

/** The SSID that the phone is on with an address, or an empty text. */
export const getCurrentConfigWifi = async () => {
  if (phone.platformName === 'android' && !(await checkAndroidIp())) return '';
  return readCurrentSsid();
};

export const switchAndGetSSID = async () => !!(await switchWifiAndReadSsid());

const warnWithoutNetwork = ({ type }: Connection) => {
  if (type === 'wifi' || type === 'cellular') return;
  overlays.show({
    kind: 'alert',
    title: I18n.t('common.notice'),
    message: I18n.t('authority.net'),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: I18n.t('common.config'), onPress: () => phone.openIOSSettingsPage() },
    ],
  });
};

let listening: { remove(): void } | undefined;

/** iOS: tells the user now and at every change when the phone has neither Wi-Fi nor cellular access. */
export const netInfoAddListener = async () => {
  if (phone.platformName === 'android') return;
  listening?.remove();
  const own = addConnectionListener(warnWithoutNetwork);
  listening = own;
  const connection = await getConnection();
  if (listening === own) warnWithoutNetwork(connection);
};

export const netInfoRemoveListener = () => {
  listening?.remove();
  listening = undefined;
};

export const netInfoIsConnected = async () => (await getConnection()).isConnected;

type Query = Record<string, unknown>;

export const kestroApList = (sid: Sid, query?: Query, slow?: boolean) => kestroApListUrl(undefined, sid, query, slow);

/** The access points as the device lists them. */
export const kestroTunnelApList = deviceCommand((host: Host, sid: Sid, request: object, slow?: boolean) => ({
  host,
  sid,
  slow,
  method: 'devSta.get',
  module: 'ap_list',
  data: request,
  form: 'plain',
}));

/** How many devices of each type there are. */
export const kestroDeviceCount = deviceCommand((sid: Sid, slow?: boolean) => ({
  sid,
  slow,
  method: 'devSta.get',
  module: 'device_count',
  data: { countType: 'deviceType' },
  form: 'record',
}));

export const kestroGetNetBrideDevName = deviceCommand((sid: Sid, second?: boolean) => ({
  sid,
  second,
  method: 'devConfig.get',
  module: 'hostName',
  form: 'plain',
  result: (data: DeviceData, reply): string => {
    if (!data?.name) throw new Error(reply.error || I18n.t('utils.deviceRefused'));
    return data.name;
  },
}));

const unbindLine = (lnid: unknown) =>
  [
    String.raw`sed -i "s/option networkId .*/option networkId \"0\"/g" /etc/config/mqtt`,
    ' ubus call mqtt.cfg reload',
    String.raw`dev_sta set --module group_change  "{\"networkId\":\"xxxxxxxxxx\",\"groupId\":\"0\"}"`,
    String.raw`dev_sta set --module deleteConfig "{\"networkId\":\"${shellValue('id', lnid)}\",\"sn\":[]}"`,
  ].join(';');

/** Makes the main device forget the network. */
export const kestroClearNetworkIdBand = deviceCommand((network: DeviceNetwork & { mainDeviceSn?: string }) => ({
  ...shellLine([network.mainDeviceSn ?? null], () => unbindLine(network.lnid)),
  async: undefined,
  sid: network.kestroUserToken,
  form: 'guarded',
  expired: false,
  fallback: (error) => (sessionEnded(error) ? 'utils.kestroLoginExpireTip' : 'utils.invalidOperateNowTip'),
  result: () => true,
}));

/** The device at a default address. */
export const rebootDevice = deviceCommand((sid: Sid, second?: boolean, slow?: boolean) => ({
  sid,
  second,
  slow,
  path: 'system',
  method: 'reboot',
  once: true,
  form: 'plain',
  title: 'utils.rebootDevFail',
  result: () => true,
}));

type NewWanSettings = WanSettings & Stamps & { kestroSid: string; networkId?: string; groupId?: string };

/** The document with which a new network's main device gets its one WAN line; undefined for an unknown `proto`. */
export const kestroNewWan = async (settings: NewWanSettings): Promise<WanLanConfig | undefined> => {
  const { proto = '', kestroSid, configId, configTime, currentTime, networkId, groupId } = settings;
  if (!['dhcp', 'static', 'pppoe'].includes(proto)) return undefined;
  return {
    ...(await readPorts(undefined, kestroSid)),
    configId,
    configTime,
    currentTime,
    networkId,
    groupId,
    wanName: 'wan',
    wanNum: '1',
    wan: [lineOf(settings)],
  };
};

/** Addresses and MACs of the WAN lines. */
export const kestroGetWanMacInfo = deviceCommand({ method: 'devSta.get', module: 'waninfo', form: 'record' });

export const kestroSetWanNetworkConfig = deviceCommand(
  (host: Host, sid: Sid, document: WanLanConfig, slow?: boolean) => ({
    host,
    sid,
    slow,
    method: 'devConfig.set',
    module: 'network',
    data: document,
    form: 'record',
  }),
);

const readDevCap = deviceCommand((sid: Sid) => ({
  sid,
  slow: true,
  method: 'devCap.get',
  module: 'dev_type',
  form: 'guarded',
  expired: 'utils.pleaseLoginAgain',
}));

/** What the device can do by its type. Returns a refusal as a `DeviceError`, instead of throwing it. */
export const kestroDevCap = async (sid: Sid): Promise<DeviceData | DeviceError> => {
  try {
    return await readDevCap(sid);
  } catch (error) {
    if (isRefusal(error)) return error;
    throw error;
  }
};

export const getKestroSsidMacFilterGroupNum = deviceCommand((sid: Sid) => ({
  sid,
  method: 'devSta.get',
  module: 'ssidMacFilter',
  data: { action: 'get_total_ssidacl_num' },
  noParse: true,
  form: 'record',
}));

const change = deviceCommand((host: Host, sid: Sid, data: FlowControl) => ({
  host,
  sid,
  timeout: 5000,
  method: 'devConfig.set',
  module: 'flowctrl',
  data,
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip4',
  result: whole,
}));

/** Merges the changes into the gateway's settings. Returns undefined if the gateway refuses. */
export const kestroSetFlowCtrl = async (host: Host, sid: Sid, changes: FlowControl) => {
  const current = await kestroGetFlowCtrl(host, sid).catch((error) => {
    throw reworded(I18n.t('utils.invalidThisOperateNowTip4'), error);
  });
  return change(host, sid, stamp({ ...current, ...changes }));
};

const ownRules = {
  timeout: 5000,
  module: 'flowctrl_udp',
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip3',
} as const;

/** The user's own rules. Returns undefined if the gateway refuses. */
export const kestroGetFlowCtrl_udp = deviceCommand((sid: Sid) => ({
  ...ownRules,
  sid,
  method: 'devSta.get',
  needsData: true,
  expired: 'utils.pleaseLoginAgain',
}));

export const kestroSetFlowCtrl_udp = deviceCommand((sid: Sid, document: object) => ({
  ...ownRules,
  sid,
  method: 'devConfig.set',
  data: document,
  needsData: 'utils.netPoorTip2',
  result: whole,
}));

/** The state of the route database and of the line balancing, as two replies in this order. */
export const kestroGetWanAdvancedConfig = (sid: Sid) =>
  kestroCmdArr(
    sid,
    [
      { method: 'devSta.get', params: { module: 'route_db', data: { func: 'state' } } },
      { method: 'devSta.get', params: { module: 'mllb' } },
    ],
    false,
    false,
  );

const quick = {
  timeout: 5000,
  module: 'mllb',
  needsData: 'utils.netPoorTip5',
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip3',
} as const;

/** This and `kestroSetMllb` return undefined if the gateway refuses. */
export const kestroGetMllb = deviceCommand((sid: Sid, query?: object) => ({
  ...quick,
  sid,
  method: 'devConfig.get',
  data: query,
}));

export const kestroSetMllb = deviceCommand((sid: Sid, document: LineBalancing) => ({
  ...quick,
  sid,
  method: 'devConfig.set',
  data: stamp({ ...document, version: '1.0.0' }),
  result: whole,
}));

const readMllb = deviceCommand((host: Host, sid: Sid, query?: object) => ({
  host,
  sid,
  timeout: 5000,
  method: 'devConfig.get',
  module: 'mllb',
  data: query,
  form: 'record',
  result: as<LineBalancing>,
  failure: () => ({ code: -2001 }),
}));

/** `code` is -2001 when no answer came, and -1 for an answer that holds nothing. */
export const kestroGetMllbUrl = async (host: Host, sid: Sid, query?: object) => {
  const reply = await readMllb(host, sid, query);
  if (reply.code || reply.data) return reply;
  return { code: -1, success: false, msg: I18n.t('utils.netPoorTip5') };
};

/** Whether the device still has its factory settings, as the device itself writes it. */
export const kestroCheckFactroyStatus = deviceCommand((sid: Sid) => ({
  sid,
  method: 'devSta.get',
  module: 'factroy_status',
  form: 'quiet',
}));

const ports = ownDocument<WanLanConfig>('network');

export const kestroNetworkGet = (sid: Sid, second?: boolean, slow?: boolean) => ports.read({ sid, second, slow });

/** Sets the device's own address, at which a bridge is managed. */
export const kestroNetworkSet = (sid: Sid, wanted: WanSettings, second?: boolean, slow?: boolean) =>
  ports.change({ sid, second, slow }, (document) => {
    const { proto, static_ip: ipaddr, static_mask: netmask, static_gateway: gateway, macaddr } = wanted;
    const line: WanLine = proto === 'static' ? { proto, ipaddr, netmask, gateway } : { proto };
    if (macaddr) line.macaddr = macaddr;
    document.wan = [line, ...(document.wan ?? []).slice(1)];
  });

/** The SSIDs over which two bridges are linked. */
const links = ownDocument<Stamps & { ssidList?: Ssid[] }>('pyk_wireless');

export const kestroPykwirelessGet = (sid: Sid, second?: boolean, slow?: boolean) => links.read({ sid, second, slow });

/** Gives the links a name, `ssidName` or the maker's with `suffix`, and the pass phrase that all bridges know. */
export const kestroPykwirelessSet = (sid: Sid, suffix: string, second?: boolean, slow?: boolean, ssidName?: string) =>
  links.change({ sid, second, slow }, ({ ssidList = [] }) => {
    for (const ssid of ssidList) {
      ssid.ssidName = ssidName || `@Tolvar-pyk-${suffix}`;
      ssid.encryptionMode = 'wpa_wpa2-psk';
      ssid.password = settings.bridgePassPhrase;
    }
  });

type Change = 'devConfig.add' | 'devConfig.update' | 'devConfig.del';

const access = {
  module: 'access_ctrl',
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip3',
} as const;

/** What access control forbids. Returns undefined if the gateway refuses. */
export const kestroGetAccess_ctrl = deviceCommand((sid: Sid) => ({
  ...access,
  sid,
  timeout: 15000,
  method: 'devConfig.get',
  needsData: true,
  expired: 'utils.pleaseLoginAgain',
}));

/** The gateway may refuse with only a text inside a successful reply. */
const unlessRefused = ({ err }: DeviceData, reply: DeviceReply) => {
  if (err) throw new DeviceError(`${err}`, 0);
  return reply;
};

const changeAccess = (method: Change, needsData: string) =>
  deviceCommand((sid: Sid, entry: object) => ({
    ...access,
    sid,
    timeout: 30000,
    method,
    data: entry,
    needsData,
    result: unlessRefused,
  }));

/** This and the next two return the gateway's reply, or undefined if it refuses without a text. */
export const kestroAddAccess_ctrl = changeAccess('devConfig.add', 'utils.netPoorTip4');

export const kestroUpdateAccess_ctrl = changeAccess('devConfig.update', 'utils.netPoorTip10');

export const kestroDeleteAccess_ctrl = changeAccess('devConfig.del', 'utils.netPoorTip6');

const route = { module: 'policy_route', form: 'told' } as const;

/** Which WAN line serves which clients. */
export const kestroGetPolicyRoute = deviceCommand((sid: Sid, slow?: boolean) => ({
  ...route,
  sid,
  slow,
  method: 'devSta.get',
  needsData: true,
  fallback: 'utils.invalidThisOperateNowTip3',
}));

const changeRoute = (method: Change, needsData: string) =>
  deviceCommand((sid: Sid, entry: object) => ({ ...route, sid, timeout: 15000, method, data: entry, needsData }));

export const kestroAddPolicyRoute = changeRoute('devConfig.add', 'utils.netPoorTip4');

export const kestroUpdatePolicyRoute = changeRoute('devConfig.update', 'utils.netPoorTip10');

export const kestroDeletePolicyRoute = changeRoute('devConfig.del', 'utils.netPoorTip11');

/** `sn`: the access points; all when empty. `randNum`: a number as text. */
type ChannelRequest = { sn: string[]; randNum: string };

/** Tells the access points to choose new channels. */
export const kestroTunnelFastAutoChannel = deviceCommand(
  (host: Host, sid: Sid, request: ChannelRequest, slow?: boolean) => ({
    host,
    sid,
    slow,
    method: 'devSta.set',
    module: 'fastAutoChan',
    data: request,
    form: 'plain',
  }),
);

export const kestroFastAutoChannel = (sid: Sid, request: ChannelRequest, slow?: boolean) =>
  kestroTunnelFastAutoChannel(undefined, sid, request, slow);

/** `sn`: the device that pings. The address is an IPv4 address; anything else is not sent. */
const pingRow = (sid: Sid, sn: string, address: string, second?: boolean, slow?: boolean) => ({
  ...shellLine([sn], () => `ping -c 2 -W 2 ${shellValue('ipv4', address)}`),
  sid,
  second,
  slow,
});

/** What the device's ping prints. */
export const kestroPingDevice = deviceCommand((...args: Parameters<typeof pingRow>) => ({
  ...pingRow(...args),
  form: 'guarded',
  expired: 'utils.pleaseLoginAgain',
}));

const ping = deviceCommand((...args: Parameters<typeof pingRow>) => ({
  ...pingRow(...args),
  form: 'record',
  failure: (error) => ({ code: sessionEnded(error) ? 2 : -1 }),
}));

/** Whether the address answered. Checks the printed text, because a ping without an answer may count as a failed command. */
export const pingIpTool = async (...args: Parameters<typeof pingRow>) => {
  const { code, msg, data } = await ping(...args);
  if (!data || typeof data !== 'string') {
    throw new DeviceError(sentences(I18n.t('utils.pingFailTip'), `Error: ${msg}`), code === 2 ? 401 : code);
  }
  return data.includes('packet loss') && !data.includes('100% packet loss');
};

/** A document that the network's main device stores unchanged. */
export const kestroGetWirelan = deviceCommand((sid: Sid, slow?: boolean) => ({
  sid,
  slow,
  method: 'acConfig.get',
  module: 'wirelan',
  form: 'record',
}));

/** Adds the stamps to the caller's document. */
export const kestroSetWirelan = deviceCommand((sid: Sid, document: object, slow?: boolean) => ({
  sid,
  slow,
  method: 'acConfig.set',
  module: 'wirelan',
  data: stamp(document),
  form: 'record',
}));

type DeviceSearch = {
  sn?: string;
  productType?: string;
  devType?: string;
  status?: string;
  productClass?: string;
};

/** Finds access points and smart switches behind the network's main device: by `sn`, else by model, else by type. */
export const searchDevicesFromKestro = async (
  network: DeviceNetwork,
  search: DeviceSearch = {},
): Promise<DevicesResult<ApEntry | LoqDevice>> => {
  const { sn, productType = '' } = search;
  const status = search.status || undefined;
  const devType = search.devType || search.productClass || '';
  const { host, sid } = mainDevice(network);

  const hasStatus = (one: { status?: string }) => !status || one.status === status;
  const switches = async (wanted: (device: LoqDevice) => boolean): Promise<DevicesResult<LoqDevice>> => {
    const { msg, loqData } = await fetchLoqDeviceListFromKestroUrl(host, sid, network.lnid);
    return loqData ? { success: true, msg: '', devices: loqData.filter(wanted) } : { success: false, msg };
  };

  if (sn) {
    const isSwitch = devType.includes('LQ') || productType.includes('LOQ');
    return isSwitch ? switches((device) => device.serialNumber === sn) : _kestroDevList(host, sid, { sn });
  }
  if (devType) {
    return devType.includes('LQ')
      ? switches((device) => device.deviceType === devType && hasStatus(device))
      : _kestroDevList(host, sid, { devType, status });
  }

  const kinds = productType ? productType.split(',') : undefined;
  const found: (ApEntry | LoqDevice)[] = [];
  if (!kinds || kinds.includes('LOQ')) {
    const loq = await switches(hasStatus);
    if (!loq.success) return loq;
    found.push(...(loq.devices ?? []));
  }
  if (!kinds || kinds.some((kind) => kind !== 'LOQ')) {
    const aps = await _kestroDevList(host, sid);
    if (!aps.success) return aps;
    found.push(
      ...(aps.devices ?? []).filter((device) => hasStatus(device) && (!kinds || kinds.includes(`${device.product}`))),
    );
  }
  return { success: true, msg: '', devices: found };
};

/** Which port editors may be offered for a main device. */
export const isLanWanSetCheck = async (sid: Sid, info: Partial<SystemInfo>, oldFirmware: boolean) => {
  const offered = { wanEnable: true, lanEnable: !oldFirmware };
  const none = { wanEnable: false, lanEnable: false };
  const kind = `${info.productType}`.toLowerCase();
  if (kind === 'vux') return info.vuEnable === 'true' ? offered : none;
  if (kind !== 'kiv') return none;
  try {
    const { total, list } = await kestroApList(sid, { page: 1, size: 3 });
    return Number(total ?? list.length) === 1 ? offered : none;
  } catch (error) {
    console.log(`no port editors, the access points are not known: ${errorMessage(error)}`);
    return none;
  }
};

type NewPassword = { lnid?: string; lgid?: string; newPassword: string };

/** Gives all devices of the network a new administrator password, through the device at a default address. */
export const kestroSetDevPassword = deviceCommand(
  (sid: Sid, second: boolean | undefined, slow: boolean | undefined, { newPassword, ...network }: NewPassword) => ({
    ...passwordRow(network, newPassword, (result) => result === 'success'),
    sid,
    second,
    slow,
    expired: false,
  }),
);

/**
 * Sends several commands to the device at a default address in one request. `data` is the list of their replies in the same
 * order. Each reply has its own `code` and may be JSON text.
 */
export const kestroCmdArr = deviceCommand((sid: Sid, commands: BatchCommand[], second?: boolean, slow?: boolean) => ({
  ...batchRow,
  sid,
  second,
  slow: slow !== false,
  params: { params: [...commands] },
  needsData: true,
}));

/** Lets a device be managed by the cloud. */
export const kestroOpenCwmpEnable = deviceCommand((sid: Sid, sn: string, slow?: boolean) => ({
  sid,
  slow,
  method: 'devConfig.set',
  module: 'cwmp',
  data: { sn, CWMPEnable: 'true' },
  form: 'record',
  failure: noAnswer,
}));

/** The same for the whole network. */
export const kestroOpenCwmpEnableByAcConfig = deviceCommand((sid: Sid, slow?: boolean) => ({
  sid,
  slow,
  method: 'acConfig.set',
  module: 'cwmp',
  data: { CWMPEnable: 'true' },
  form: 'record',
  failure: noAnswer,
}));

export const kestroNeighbor = deviceCommand((sid: Sid, second?: boolean, slow?: boolean) => ({
  ...neighborRow,
  sid,
  second,
  slow,
}));

type NewNetworkGroup = Stamps & {
  networkId: string;
  networkName?: string;
  serialNumber: string;
  groupName?: string;
  groupId?: string;
  parentGroupId?: string;
};

export const kestroNewNetworkGroup = (group: NewNetworkGroup): NetworkGroup => ({
  networkId: group.networkId,
  groupInfo: [
    {
      isDefault: 'true',
      deviceList: [{ devSN: group.serialNumber }],
      groupName: group.groupName,
      groupId: group.groupId,
    },
  ],
  version: '1.0.0',
  configId: group.configId,
  configTime: group.configTime,
  currentTime: group.currentTime,
  parentGroupId: group.parentGroupId || '',
  networkName: group.networkName,
});

/** Tells the user why an offline test could not run: one of our codes, or a ready text. */
export const isErrorMsg = (
  success: boolean,
  code: string | null | undefined,
  devices: NamedDevice[] = [],
  _ignored?: unknown,
  onClose?: () => void,
) => {
  if (success || !code) return;
  if (faultOfMaster(code))
    alertMsg(devices.map((device) => faultOfMaster(code, device)).join('\n'), undefined, onClose);
  else if (code === 'master-null' || code === 'FAILD')
    alertMsg(I18n.t('utils.communityWithDevIssue'), undefined, onClose);
  else alertMsg(code, undefined, onClose);
};

export const waitConnectCurrentWifi = async (ssid: string) => (await switchWifiAndReadSsid()) === ssid;

export const kestroGetPortRadioInfo = deviceCommand((...args: Parameters<typeof stateRow>) => ({
  ...stateRow(...args),
  module: 'radioInfo',
}));

/** The links of a wireless bridge. */
export const kestroWdsList = deviceCommand((...args: Parameters<typeof stateRow>) => ({
  ...stateRow(...args),
  module: 'wds_list',
}));

export const kestroSetVlanPort = deviceCommand((sid: Sid, table: VlanPorts, slow?: boolean) => ({
  ...vlanRow,
  sid,
  slow,
  method: 'devSta.set',
  data: table,
}));

export const kestroRadioGet = (sid: Sid, second?: boolean, slow?: boolean) => radios.read({ sid, second, slow });

/** Changes the first radio and, if channel and power are given for it, the second. */
export const kestroRadioSet = (sid: Sid, settings: RadioSettings, second?: boolean, slow?: boolean) =>
  radios.change({ sid, second, slow }, ({ radioList = [] }) => {
    const [low, high] = byBand(settings);
    tune(radioList[0], low);
    if (high.channel && high.txpower) tune(radioList[1], high);
  });

/** Returns the device's reply. */
export const writeWanAndLan = deviceCommand((sid: Sid, data: WanLanConfig) => ({
  ...portsWrite,
  sid,
  data,
  refused: 'utils.confFailTip',
  fallback: 'utils.invalidThisOperateNowTip2',
  result: whole,
}));
