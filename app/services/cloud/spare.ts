import { Urls } from '#/core/constants/Urls';
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import type { ChatUser, NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { createRulesReader } from './accessControl';
import { withLoginKey } from './appPlatform';
import { asUser } from './asUser';
import { type AcSta, getAcStaListPage } from './clients';
import {
  type CloudNetwork,
  type CloudRequest,
  type CloudResult,
  cloudCall,
  DEFAULT_PROXY_TIMEOUT,
  failed,
  failText,
  type GroupId,
  given,
  moveToData,
  type Reply,
  route,
} from './cloudCall';
import { sendWebCliEcho } from './commandRelay';
import { userAndKey } from './customerBind';
import { rebootRow } from './deviceCare';
import { type DeviceList, deviceInfo, fetchOvraappDeviceList } from './devices';
import { filterRow, setMacFilterList } from './macFilter';
import { getWarnLog } from './monitor';
import { readSender, type SceneConfigRecord } from './sceneRecord';
import type { SwitchPortConf } from './smartScenePorts';
import { nimbo4Post } from './transport';
import { checkStoredWebTunnel, storedTunnels, type TunnelResult } from './webTunnels';

// Nobody uses these today.

/** Changes the configuration of a network that is a scene already. */
export const setSceneConfig2 = cloudCall((groupId: GroupId, sceneType: string, opsid: string, config: object) => ({
  method: 'POST',
  route: route`/service/api/sceneconfv2/reconf/updconf?group_id=${groupId}&scene_type=${sceneType}&ops_id=${opsid}&access_token=`,
  data: config,
  failure: failText('utils.configScenceFailed'),
}));

/** What the application sent when it last configured the network. */
export const getSceneConfigFromNimbo = cloudCall(
  (groupId: GroupId): CloudRequest<Record<string, unknown>> => ({
    method: 'GET',
    route: route`/service/api/sceneconfv2/${groupId}/lastscene/config?access_token=`,
    failure: failText('utils.getNimboScenceConfigFail'),
  }),
  moveToData,
);

/** What the cloud's editors have set up for parts of the application. */
export const getAppModuleConfig = cloudCall(
  (data: object): CloudRequest<Record<string, unknown>> => ({
    via: 'nimbo4',
    method: 'POST',
    route: '/ovraapp/app2/moduleConfig/getConfig',
    data,
  }),
);

export const getUnreadMsgCenterNums = async (): Promise<void> => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return;
  const { success, msg, totalNum } = await getUnreadMsgNums(nimboAuth.userFlag ?? '');
  if (!isCurrentLogin(nimboAuth)) return;
  if (success) store.dispatch(appActions.setUnreadMsgNumber(totalNum ?? 0));
  else console.log('unread messages could not be counted', msg);
};

/** Counts the open alarms of all networks. */
export const getDiagnosisInfoNums = async (): Promise<void> => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return;
  const { success, msg, totalCount } = await getWarnLog({ page: 1, perPage: 10, isEliminate: false });
  if (!isCurrentLogin(nimboAuth)) return;
  if (success) store.dispatch(appActions.setDiagnosisInfoNums(totalCount ?? 0));
  else console.log('open alarms could not be counted', msg);
};

/** The online devices of a network, without the devices behind an access controller. */
export const fetchDeviceListFromNimboOnLine = async (network: CloudNetwork) => {
  const { success, msg, deviceList } = await fetchOvraappDeviceList(network, {
    page: 1,
    perPage: 20,
    status: 'ON',
    productType: 'KIV,VUX,ZOQ,LOQ',
  });
  return success
    ? { code: 0, msg, success, data: deviceList ?? [] }
    : { code: -1, msg: msg || I18n.t('utils.getOnlineDevFail'), success, data: [] };
};

export const getDeviceListFromNimbo = cloudCall(
  (
    { nimboGroupId }: CloudNetwork,
    query: { page: number; perPage: number; status?: string; common_type?: string },
  ): CloudRequest<DeviceList> => ({
    method: 'GET',
    route:
      route`/service/api/maint/devices?group_id=${nimboGroupId}&product_type=ALL&per_page=${query.perPage}&page=${query.page}` +
      given('&status=', query.status) +
      given('&common_type=', query.common_type) +
      '&access_token=',
  }),
);

type Id = string | number;

export const setMultDeviceName = cloudCall(
  (groupId: Id, data: object) => ({
    method: 'POST',
    route: route`/service/api/maint/${groupId}/devices_info?access_token=`,
    data,
    failure: failText('utils.batchModDevNameFail'),
  }),
  ({ code, msg }) => ({ code, msg, data: null }),
);

/** Gives the rooms of a hotel their own network names. */
export const updateHotelSsidName = cloudCall(
  (templateId: Id, ssidId: Id): CloudRequest<{ numsAdd: number; numsRefresh: number }> => ({
    method: 'PUT',
    route: route`/domin/api/conf/template/${templateId}/ssid/${ssidId}/apartment_dev_ssids`,
    data: {},
    failure: failText('utils.batchApartmentSsidFail'),
  }),
  ({ code, msg, numsAdd, numsRefresh }) => ({ code, msg, data: { numsAdd, numsRefresh } }),
);

/** How many devices of each model a network has, and how many of them are online. */
export const getProductClassStatisticFromNimbo = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<Record<string, unknown>> => ({
    method: 'GET',
    route: route`/service/api/maint/productclass/onlineinfo?group_id=${nimboGroupId}&access_token=`,
  }),
  (reply) => reply,
);

/**
 * Reads from the cloud the first page of the clients behind the network's access controller. Without a controller,
 * returns no list. Never throws: `success` says whether the cloud has answered.
 */
export const getCurrentUserListDetailFromKUMAAC = async (
  network: CloudNetwork,
): Promise<CloudResult<{ list: AcSta[]; totalCount: number }>> => {
  try {
    const { success, msg, deviceList } = await fetchOvraappDeviceList(network, {
      page: 1,
      perPage: 20,
      productType: 'AC',
    });
    const sn = deviceList?.[0]?.serialNumber;
    if (!success || !sn) return { success, msg };
    const reply: Reply<{ list: AcSta[]; totalCount: number }> = await getAcStaListPage({ sn, page: 1 });
    return { ...reply, success: reply.code === 0, msg: reply.msg ?? '' };
  } catch (error) {
    console.log('the clients behind an access controller could not be read', error);
    return failed(error);
  }
};

const readArticles = cloudCall((path: string): CloudRequest<{ data: { count: number; list: object[] } }> => {
  const { userFlag, key } = store.getState().app.nimboAuth ?? {};
  return {
    via: 'nimbo4',
    method: 'POST',
    route: path + route`?userFlag=${userFlag}&accessKey=${key}`,
    data: { categoryId: 13, pageIndex: 1, pageSize: 10 },
    wait: 10000,
    quiet: true,
  };
});

/** Fetches the articles of the home page. Without an answer the stored ones stay. */
export const getArticleList = async (): Promise<void> => {
  const { homeData, nimboAuth } = store.getState().app;
  const path = `${homeData?.focusCard?.list?.[0]?.listApi}`;
  // The request carries the login key. Anything but a path could send it to another host.
  if (!path.startsWith('/')) return;
  const { success, data } = await readArticles(path);
  if (!isCurrentLogin(nimboAuth)) return;
  if (success && data?.list && data.count !== 0) store.dispatch(appActions.getArticleList(data.list));
};

const slow = { timeout: 30000, wait: 30000 };

/** Removes a device from the list of devices with unchecked passwords. */
export const deleteVerifyDevice = cloudCall((sn: string) => ({
  method: 'DELETE',
  route: route`/service/api/device_verify?sn=${sn}&access_token=`,
  data: {},
  quiet: true,
  ...slow,
}));

export const commonSendWebCli = sendWebCliEcho;

/** A kind of client, such as "CAMERA"; `remark` is its name. */
export type StaTypeEntry = { deviceType: string; deviceClass?: string; remark?: string };

export const getAllStaType = cloudCall(
  (): CloudRequest<{ typeList: StaTypeEntry[] }> => ({
    method: 'GET',
    route: Urls.nimboPath.getTypes_enum,
    data: {},
    ...slow,
  }),
);

export const setStaTypeByMacList = cloudCall((data: object) => ({
  method: 'POST',
  route: '/service/api/itmgt/terminal/changetype?access_token=',
  data,
  ...slow,
}));

/** A saved quote. */
export type CloudScheme = { schemeId?: string | number; projectName?: string };

/** One page of ten of the user's saved schemes, counted from 1. */
export const getSchemeList = cloudCall(
  (
    pageIndex: number,
  ): CloudRequest<{ list: CloudScheme[]; count: number; data: CloudScheme[]; totalCount: number }> => ({
    ...asUser(
      (key, flag) =>
        route`/cauthscheme/scheme/list?accessKey=${key}&userFlag=${flag}&page_index=${pageIndex}&page_size=10`,
      { version: 8 },
    ),
    failure: { data: [], totalCount: 0 },
  }),
  ({ list, count }) => ({ data: list ?? [], totalCount: count ?? 0 }),
);

export const delScheme = cloudCall(
  (id: string | number) =>
    asUser((key, flag) => route`/cauthscheme/scheme/delete?accessKey=${key}&userFlag=${flag}`, { id, version: 8 }),
  () => ({}),
);

/** Whether a model may stand behind the main device in a market demonstration. */
export const checkMarketDeviceClass = cloudCall(
  (mainDeviceSn: string, productClass: string, business: unknown, params: unknown) =>
    asUser<Record<string, unknown>>((key, flag) => route`/demobox/deviceClassCheck?accessKey=${key}&userFlag=${flag}`, {
      mainDeviceSn,
      productClass,
      business,
      params,
    }),
  (reply) => reply,
);

export const configSmartSceneSwPortVlan = cloudCall(
  (groupId: GroupId, sn: string, ports: SwitchPortConf[], program?: string) => ({
    method: 'POST',
    route: route`/service/api/smartscene/network/swvlanport?group_id=${groupId}&sn=${sn}&smartscene_conf_type=${program}&access_token=`,
    data: ports,
    ...slow,
  }),
);

export const isFinishTopo = cloudCall((groupId: GroupId, opsid: string) => ({
  method: 'GET',
  route: route`/service/api/sceneconfv2/${groupId}/isfinishtopo?ops_id=${opsid}&access_token=`,
  data: {},
  ...slow,
}));

/** Tells the run that its devices belong to the network now. */
export const bindDevToNet = cloudCall((opsid: string) => ({
  method: 'POST',
  route: route`/service/api/sceneconfv2/measure/ops/bindovra/${opsid}?access_token=`,
  data: {},
  quiet: true,
  ...slow,
}));

/** The kinds of faults that the cloud can find. */
export const getSmartSceneBusinessWarnType = cloudCall(
  (): CloudRequest<{ data: unknown[] }> => ({
    method: 'GET',
    route: '/service/api/bizmap/support_abnormal?access_token=',
    data: {},
    ...slow,
  }),
);

const overview = (groupId: GroupId) => route`/service/api/ovra/conf/group/${groupId}/accessCtrl/overview?access_token=`;

export const getAccessCtrlOverview = createRulesReader(overview);

export const countBindMsg = cloudCall(
  (): CloudRequest<{ data: unknown }> => ({
    via: 'nimbo4AI',
    method: 'GET',
    route: Urls.nimbo4Path.countBindMsg(...userAndKey()),
    wait: 10000,
    mayLack: ['data'],
  }),
);

export const rebootKUMADevice = cloudCall(
  (snList: string[]) => ({ ...rebootRow(snList), timeout: 8000 }),
  () => ({}),
);

export const getMastersBySn = cloudCall(deviceInfo);

export const getWirelessMacFilter = cloudCall((groupId: GroupId) => ({
  ...filterRow(groupId),
  failure: { msg: failText('utils.readFail').msg },
}));

export const setWirelessMacFilter = setMacFilterList;

export const getUnreadMsgNums = cloudCall(
  (accountCode: string): CloudRequest<{ totalNum: number }> => ({
    via: 'nimbo4',
    method: 'GET',
    route: withLoginKey(route`/appMsg/unreadnum?accountCode=${accountCode}`),
    wait: DEFAULT_PROXY_TIMEOUT,
  }),
);

export const getPrinterInfo = cloudCall(
  (printerId: string | number, groupId: GroupId): CloudRequest<Record<string, unknown>> => ({
    method: 'GET',
    route: route`/service/api/cloud/print/printer/${printerId}?group_id=${groupId}&access_token=`,
    data: {},
    ...slow,
  }),
);

/** Whether the tunnels to all main devices are open. Opens none. */
export const isWebTunnelAliable = async (network: CloudNetwork, allowSelfLogin = false): Promise<TunnelResult> => {
  const record = (await checkStoredWebTunnel(network, undefined, allowSelfLogin)) && storedTunnels();
  if (!record) return { code: -1, msg: I18n.t('utils.TunnelNoUse') };
  return { code: 0, msg: '', deviceTunnelInfo: { ...record } };
};

export const wechatLogin = cloudCall(
  (userInfo: ChatUser, appid: string, appName = 'ovra'): CloudRequest<NimboAuth> => ({
    via: 'direct',
    method: 'POST',
    route: '/app/wechat/login',
    data: { userInfo, appid, appName },
  }),
);

type SceneReply = {
  success: boolean;
  msg?: string;
  data?: { configTime?: number; sceneConfig?: SceneConfigRecord };
};

/** Returns what the cloud has stored with `setNetworkSceneConfig`. */
export const getNetworkSceneConfig = async (lnid = '', version = 3): Promise<SceneReply> => {
  if (!lnid) return { success: false, msg: I18n.t('utils.lnidNotEmpty') };
  try {
    const reply = await nimbo4Post('/ovraapp/app2/sceneConfig/getConfig', { ...readSender(version), lnid }, {}, 10000);
    return { success: reply?.status_code === 0, ...reply };
  } catch (error) {
    return failed(error);
  }
};
