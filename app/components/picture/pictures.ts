/*
 * Builds the table of pictures by name, as plain data which `getImage` looks up and `Picture`
 * draws. Small helpers and shared devices make up the rows of two lists, and a third list is
 * expanded into ports; all are merged once, when the module loads. The worded rows go in twice,
 * the second time with `_EN` after the name and `english` set. Labels remain keys here and are
 * translated only when drawn, so a change of language needs no new table. If two rows have the
 * same name, the later one silently wins.
 */
import type { Drawing, PictureLink, PictureNode } from './drawing';

/**
 * Makes an icon on a disc. `fields` is spread last and may be left out, as spreading undefined
 * adds nothing. Without a `tone` the disc is drawn as `primary`. A `label` also makes the picture
 * higher, 176 instead of 152, to leave room for the text.
 */
const single = (
  icon: Extract<Drawing, { kind: 'one' }>['icon'],
  fields?: Partial<Extract<Drawing, { kind: 'one' }>>,
): Drawing => ({
  kind: 'one',
  icon,
  ...fields,
});
/**
 * Makes devices in a row. In a list, link 0 joins nodes 0 and 1, link 1 joins nodes 1 and 2, so
 * three nodes take two links; `Picture` draws a missing one as `cable`. `label` is written at the
 * middle of the whole row, which suits two nodes: of a width of 320 their centres are at 80 and
 * 240, and the text at 160 stands above the line. With three nodes, 160 is the centre of the
 * second disc, and the text would cover it.
 */
const chain = (links: PictureLink | PictureLink[], nodes: PictureNode[], label?: string): Drawing => ({
  kind: 'chain',
  links,
  nodes,
  label,
});
const wifi = (name: string, joined = false): Drawing => ({ kind: 'wifi', name, joined });

/**
 * Marks for the corner of a disc. `as const` keeps the exact words as types; widened to `string`,
 * they would not fit `IconName` and `Tone`.
 */
const ok = { icon: 'dagou', tone: 'success' } as const;
const hint = { icon: 'meirizhishi', tone: 'warning' } as const;

/**
 * Devices that several chains share, so a change here shows in each picture that uses them. A row
 * that needs a variant copies the object, as `{ ...phone, icon: 'share' }` does, and keeps the
 * label. None of them sets a tone, so they are drawn as `primary`. The labels are keys, and a key
 * must have its dot to be translated.
 */
const phone: PictureNode = { icon: 'phone01', label: 'picture.phone' };
const gateway: PictureNode = { icon: 'gateway_new', label: 'utils.gateway' };
const switched: PictureNode = { icon: 'switch_new', label: 'utils.switch' };
const point: PictureNode = { icon: 'ap', label: 'utils.wirelessAp' };
const camera: PictureNode = { icon: 'camera1', label: 'utils.camera2' };
const client: PictureNode = { icon: 'terminal', label: 'picture.client' };
const internet: PictureNode = { icon: 'hulianwang', label: 'components.internet' };
const television: PictureNode = { icon: 'television', label: 'picture.television' };

/** Pictures with words in them: each stands in the table a second time for English, with `_EN` after its name. */
const worded: Record<string, Drawing> = {
  // Shared
  common_empty: single('queshengkong', { tone: 'neutral' }),
  common_HuxSupport_Tips: chain('radio', [point, client, point]),
  initAd: single('wangluoxiangmu'),
  Intro_loginBg: { kind: 'ground', icon: 'wangluo' },
  CloudPrinter_printMiniShare: chain('cable', [
    { ...phone, icon: 'share' },
    { icon: 'printer', label: 'utils.printer' },
  ]),
  // Joining a device
  BridgeCreate_tolvarBxxxx: wifi('@Tolvar-bXXXX'),
  BridgeCreate_bridgeReboot: single('bridge', { mark: { icon: 'zhongqi', tone: 'warning' } }),
  CreatNet2_PrePareNetWiFi_tolvarXxxxx: wifi('@Tolvar-mXXXX'),
  CreateNet2_PrePareNetWifi_wifiConnected: wifi('@Tolvar-mXXXX', true),
  KivDevUpgrade_tolvarSxxxx: wifi('@Tolvar-sXXXX'),
  GetAccountAndPsw_GetAccountAndPsw_lianxian: chain('cable', [
    { icon: 'wuxianluyou', label: 'picture.oldRouter' },
    gateway,
  ]),
  // Projects
  Project5_Project_TryPro: single('wangluoxiangmu', { mark: { icon: 'bofangsanjiao', tone: 'primary' } }),
  Project5_Project_TryShareDemo: chain('radio', [
    { icon: 'account', label: 'picture.you' },
    { icon: 'mystaff', label: 'picture.colleague' },
  ]),
  NetInfoDetail_FindCamera_tipImg1: chain('cable', [gateway, switched, camera]),
  NetInfoDetail_FindCamera_tipImg2: chain('radio', [phone, gateway]),
  NetInfoDetail_FindCamera_tipImg3: single('camera1', { mark: { icon: 'fangdajing', tone: 'primary' } }),
  NetInfoDetail_OpenKestro_openKestroTip: chain('radio', [
    phone,
    { icon: 'cloud', label: 'components.cloud' },
    gateway,
  ]),
  DevDetail_DevDetailInfo_fhl01: single('switch_new', { mark: { icon: 'huanlu1', tone: 'warning' } }),
  // Tools
  NetDevDhcpSnooping_DhcpSnooping_dhcpTips: chain(
    ['cable', 'barred'],
    [gateway, switched, { icon: 'wuxianluyou', label: 'picture.foreignRouter', tone: 'danger' }],
  ),
  SceneConfig20_QsModalBox2_knet_iptv: chain('cable', [internet, gateway, television]),
  SceneConfig20_QsModalBox2_ovra_iptv: chain('cable', [internet, gateway, point, television]),
  VpnGuide_vpnguide: chain('radio', [
    { icon: 'pc_new', label: 'picture.computer' },
    { icon: 'vpn', label: 'VPN' },
    { icon: 'office', label: 'picture.office' },
  ]),
  Switch_DevDetailInfoSetAggregation_AccessTips: chain('cable', [switched, client], 'Access'),
  Switch_DevDetailInfoSetAggregation_TrunkTips: chain('cable', [switched, switched], 'Trunk'),
  Switch_DevDetailInfoSetAggregation_LongTips: chain('cable', [switched, camera], '250 m'),
  Switch_DevDetailInfoSetAggregation_NormalLongTips: chain('cable', [switched, camera], '100 m'),
  Switch_DevDetailInfoSetAggregation_aggreTips: chain('cable', [switched, switched], '1 + 1'),
  Switch_DevDetailInfoSetAggregation_aggretion: chain('cable', [switched, switched], '1 + 1 = 2'),
  Switch_DevDetailInfoSetLongDistance_cjcsTips: chain('cable', [switched, camera], '250 m'),
  switch_DevDetailInfoSetVlanListMore_vlanTips: chain('barred', [
    { icon: 'office', label: 'VLAN 10' },
    { icon: 'monitor', label: 'VLAN 20' },
  ]),
  VisitorWifi_jiaju: single('home', { mark: { icon: 'wifi', tone: 'primary' } }),
  VisitorWifi_visitorIsolation: chain(
    ['barred', 'radio'],
    [client, { icon: 'account', label: 'picture.visitor' }, internet],
  ),
};

/**
 * These get no second row for English: their only labels are 'Wi-Fi', which has no dot and is
 * drawn unchanged in every language. Asking for one of them with `_EN` added therefore reports an
 * error and gives the general picture, unless such a name is written out here, as
 * `smartScene_loopPrevention_EN` is. `speed_icon` must stay, because `getImage` returns it for
 * unknown names without checking that it exists.
 */
const wordless: Record<string, Drawing> = {
  applogo: single('wangluo'),
  /** Stands in for every picture that is missing. */
  speed_icon: single('wangluo'),
  // The way of adding devices
  scanAdd: single('saomatianjia'),
  sonAdd: single('phone01', { mark: { icon: 'wifi', tone: 'primary' } }),
  ovraNetwork: chain('radio', [{ icon: 'phone01' }, { icon: 'ap' }]),
  noResult: single('wifi-off', { tone: 'neutral' }),
  useWifi: single('phone01', { mark: { icon: 'wifi', tone: 'success' } }),
  updateBg: { kind: 'ground', icon: 'rocket-launch' },
  smartScene_loopPrevention_EN: single('switch_new', { mark: { icon: 'huanlu1', tone: 'warning' } }),
  // Connecting by a scanned code
  SceneScanConnectWifi_connectSuccess: single('wifi', { mark: ok }),
  SceneScanConnectWifi_templateLogo1: single('shangyemendian'),
  SceneScanConnectWifi_templateTitle1: single('saoma', { label: 'Wi-Fi' }),
  SceneScanConnectWifi_templateTitle2: single('wifi', { label: 'Wi-Fi' }),
  SceneScanConnectWifi_tmp1: { kind: 'ground', icon: 'wifi' },
  SceneScanConnectWifi_tmp2: { kind: 'ground', icon: 'saoma' },
  ScheduleEn_bg: { kind: 'ground', icon: 'calendar' },
  ScheduleEn_expire: single('clock', { tone: 'warning' }),
  ScheduleEn_new: single('starfill'),
  // What a project is for
  NetInfoDetail3_project_scenes0: single('tongyong1'),
  NetInfoDetail3_project_scenes1: single('hotel'),
  NetInfoDetail3_project_scenes2: single('shangyemendian'),
  NetInfoDetail3_project_scenes3: single('changfang'),
  NetInfoDetail3_project_scenes4: single('zhongxiaojiaoyu'),
  scene_COMMON: single('tongyong1'),
  scene_HOTEL: single('hotel'),
  scene_VILLA: single('home'),
  scene_SMB: single('office'),
  scene_STORE: single('shangyemendian'),
  scene_SUPERMARKET: single('shangyezongheti'),
  scene_CHAIN: single('shangyezongheti'),
  scene_EDU: single('zhongxiaojiaoyu'),
  scene_APARTMENT: single('dalou'),
  scene_DEWELLING: single('jiayong'),
  scene_MONITOR: single('jiankong'),
  // What a project can have beside Wi-Fi and cables
  program_base_network: single('wangluo'),
  program_guest_ssid: single('wifi', { mark: { icon: 'myclient', tone: 'primary' } }),
  program_iptv: single('television'),
  program_ip_manage: single('guize'),
  program_online_guard: single('anquan'),
  program_wifi_qr_code: single('saoma'),
  program_cloud_print: single('printerNew'),
  program_remote_work: single('vpn'),
  program_custom_tunnel: single('KESTRO'),
  program_smart_wan: single('hulianwang'),
  program_mllb: single('scale-balance'),
  program_route_map: single('routes'),
  program_smart_flow_control: single('cesu_new'),
  program_bandwidth_monitoring: single('gaojing'),
  program_cctv: single('camera1'),
  NetInfoDetail3_cctv: chain('cable', [{ icon: 'gateway_new' }, { icon: 'switch_new' }, { icon: 'camera1' }]),
  program_loop_prevention: single('switch_new', { mark: { icon: 'huanlu1', tone: 'warning' } }),
  program_nvr_login: single('nvr'),
  program_smart_community: single('gate'),
  program_high_density: single('myclient', { mark: { icon: 'wifi', tone: 'primary' } }),
  NetInfoDetail3_tipDialog1: single('gateway_new', { mark: hint }),
  NetInfoDetail3_tipDialog2: single('ap', { mark: hint }),
  NetInfoDetail3_tipDialog3: single('switch_new', { mark: hint }),
};

/**
 * Each entry becomes two pictures, one for copper and one for fibre: `duankai` gives
 * `Switch_duankai` and `Switch_g_duankai`, both with the state `free`. `as const` keeps the states
 * as exact words, which `PortState` requires. A new state needs its colour in `PortFace` too.
 */
const ports = { '1G10G20G': 'fast', '10M100M': 'slow', duankai: 'free', guanbiwk: 'off', yichang: 'fault' } as const;

/** Every picture by its name. A new picture is one more row in one of the lists above. */
export const imageTable = new Map<string, Drawing>([
  ...Object.entries(worded),
  ...Object.entries(worded).map(([name, drawing]) => [`${name}_EN`, { ...drawing, english: true }] as const),
  ...Object.entries(wordless),
  ...Object.entries(ports).flatMap(([name, state]) => [
    [`Switch_${name}`, { kind: 'port', state }] as const,
    [`Switch_g_${name}`, { kind: 'port', state, fibre: true }] as const,
  ]),
]);
