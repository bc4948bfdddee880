import { encodeValue, route, type Value } from './route';

/** For a value that is already percent-encoded: encodes only what could end it. */
const encoded = (value: Value) =>
  encodeValue(value)
    .replace(/%2B/g, '+')
    .replace(/%25(?=[0-9A-F]{2})/gi, '%');

// There are two kinds of address. Service routes end in "access_token=" and are asked through the cloud's proxy, which
// completes them. The others are paths on the cloud itself; the transport puts the login key in place of "{key}".

const proxies = {
  proxy: '/proxy/nimbo/key/{key}',
  proxyNoKey: '/proxy/nimbo/key/noKey',
  nimbo4IntlProxy: '/proxy/nimbo4',
  partnerProxy: '/proxy/partner/key/noKey',
};

const account = {
  noVerifyCodeRegister: '/account/register',
  resendLink: '/account/activation/link',
  forgotPassword: '/account/password/forgotten',
  feedback: '/tools/app/feedback',
  getAccountInfo: '/service/api/org/account/detail?access_token=',
  getCreateGroupPermissions: '/service/api/org/account/permission/group?access_token=',
  /** During the login the key isn't in the store yet: pass it from the reply. */
  getSyncErrorNetworks: (userFlag: Value, key?: Value) =>
    `${route`/networks/syncerror?userFlag=${userFlag}`}&accessKey=${key ? encodeValue(key) : '{key}'}`,
  wifiUrl: '/app/wifi/url',
  getScheduleType: '/workshop/types',
  getWorkshopQDir: (language: Value, dir: Value) => route`/workshop/questionnaire?language=${language}&dir=${dir}`,
  productInfo: '/app/product/info?accessKey={key}',
};

const networks = {
  networkList: '/networks/list/key/{key}',
  networkListSmartScene: (page: Value, perPage: Value) =>
    route`/service/api/smartscene/networks?page=${page}&per_page=${perPage}&access_token=`,
  pushOvra2: '/networks/push?accessKey={key}',
  configNetwork: '/networks/name?accessKey={key}',
  netScore: (groupId: Value) => `${route`/networks/${groupId}/score`}?accessKey={key}`,
  getNetusers: (groupId: Value) => route`/logbiz/api/network/wireless/users?group_id=${groupId}&access_token=`,
  exception: '/networks/exceptions?accessKey={key}',
  getWarnLog: '/networks/warnings?accessKey={key}',
  triggerTopology: (groupId: Value) => route`/service/api/topology/trigger/${groupId}?access_token=`,
  smartSceneUrl: (groupId: Value, appVersion: Value) =>
    route`/service/api/smartscene/network/${groupId}/scene?app_version=${appVersion}&access_token=`,
  scenewithbusinessUrl: (groupId: Value, appVersion: Value) =>
    route`/service/api/smartscene/network/${groupId}/business?app_version=${appVersion}&access_token=`,
  smartSceneIntroductionUrl: (groupId: Value) =>
    route`/service/api/smartscene/network/${groupId}/introduction?access_token=`,
  updsceneUrl: (groupId: Value, sceneKey: Value) =>
    route`/service/api/smartscene/network/${groupId}/scene/${sceneKey}?access_token=`,
};

const wireless = {
  getWifi: (groupId: Value) => `${route`/networks/${groupId}/wifi`}?accessKey={key}`,
  setMutiWifi: (groupId: Value) => `${route`/networks/${groupId}/wifi`}?accessKey={key}`,
  setWifi: (groupId: Value, ssidId: Value) => `${route`/networks/${groupId}/wifi/${ssidId}`}?accessKey={key}`,
  getWiFiGroupTemplate: (groupId: Value) => route`/service/api/conf/group/${groupId}/wifi_templates?access_token=`,
  getWiFiList: (templateId: Value) => route`/service/api/conf/template/${templateId}/ssids?access_token=`,
  getWiFiTemplate: (templateId: Value) => route`/service/api/conf/template/${templateId}/wlan_ids?access_token=`,
  getWiFiPortalInfo: (tenantName: Value, groupId: Value, wlanId: Value, tenantId: Value) =>
    `/service/api/portal/ssid?tenant_name=${encoded(tenantName)}` +
    route`&group_id=${groupId}&wlan_id=${wlanId}&tenant_id=${tenantId}&access_token=`,
  setWiFiPortalInfo: (tenantName: Value, tenantId: Value) =>
    `/service/api/portal/ssid?tenant_name=${encoded(tenantName)}${route`&tenant_id=${tenantId}&access_token=`}`,
  getConfigCountryNew: '/service/api/conf/radio/countries?access_token=',
  getRadioWidth: (groupId: Value) => route`/service/api/conf/radio/group/${groupId}/width?access_token=`,
  getRadioListIndoor: (country: Value, place: Value) =>
    route`/service/api/conf/radio/channels/${country}/${place}?access_token=`,
  getOptimizeState: (groupId: Value) => route`/service/api/optimize/group/${groupId}/runs?access_token=`,
  getOptimizeScanConf: (groupId: Value) => route`/service/api/optimize/group/${groupId}/scan?access_token=`,
  getOptimizeNet: (groupId: Value) => route`/service/api/optimize/group/${groupId}/settings?access_token=`,
  getOptimizeResult: (runId: Value) => route`/service/api/optimize/run/${runId}/result?access_token=`,
  getOptimizeSceneParams: (scene: Value) => route`/service/api/optimize/scene/${scene}/params?access_token=`,
  getOptimizeACState: (groupId: Value) => route`/service/api/optimize/group/${groupId}/controller?access_token=`,
  scanRoamingDataRequest: (groupId: Value) => route`/service/api/roaming/group/${groupId}/scan?access_token=`,
  getRoamingFeekbackRequest: '/service/api/roaming/feedback?access_token=',
  setRoamingFeekbackReadRequest: (id: Value) => route`/service/api/roaming/feedback/${id}/read?access_token=`,
  setRoamingFeekbackFinishRequest: (id: Value) => route`/service/api/roaming/feedback/${id}/finish?access_token=`,
};

const statistics = {
  flowTrend: '/logbiz/api/network/flowtrend?access_token=',
  flowTrendHour: '/logbiz/api/network/flowtrend/hour?access_token=',
  vuFlowTrend: (start: Value, end: Value, sn: Value, intfName: Value, type: Value) =>
    route`/logbiz/api/gateway/flowtrend?sn=${sn}&intf=${intfName}&start=${start}&end=${end}&type=${type}&access_token=`,
  staExperience: '/logbiz/api/network/experience?access_token=',
  kumaStaExperience: (groupId: Value, start: Value, end: Value) =>
    route`/logbiz/api/network/${groupId}/experience?start=${start}&end=${end}&access_token=`,
  getStaExperienceIntl: '/networks/experience?accessKey={key}',
};

const devices = {
  getAllDeviceType: '/devices/types?accessKey={key}',
  deviceClass: (model: Value) => route`/devices/class/${model}`,
  getOutdoorProductClass: '/service/api/deviceclass/outdoor?access_token=',
  addDevice: (source: Value) => `${route`/devices/add/${source}`}?accessKey={key}`,
  addDeviceWithPassword: (source: Value) => route`/service/api/maint/device/add/${source}?access_token=`,
  addDevicesMulti: '/service/api/maint/devices/import?access_token=',
  editDeviceName: '/devices/name?accessKey={key}',
  rebootDev: '/service/api/maint/device/reboot?access_token=',
  getDevDetail: (sn: Value) => route`/service/api/maint/device/${sn}/detail?access_token=`,
  getAPLog: (sn: Value, page: Value, groupId: Value) =>
    route`/service/api/maint/device/${sn}/log/ap?page=${page}&group_id=${groupId}&access_token=`,
  getVULog: (sn: Value, page: Value, groupId: Value) =>
    route`/service/api/maint/device/${sn}/log/gateway?page=${page}&group_id=${groupId}&access_token=`,
  editVuMgntPassword: '/service/api/gateway/password?access_token=',
  editVUVerify: '/service/api/gateway/password/verify?access_token=',
};

const controllers = {
  /** Callers add the query to these two, with its "?". */
  getACFitApList: '/service/api/ac/fit_ap/list',
  getACStaList: '/service/api/ac/sta/list',
  getACPannel: (model: Value) => `${route`/devices/panel/${model}`}?accessKey={key}`,
  getACPortList: (sn: Value, page: Value, pageSize: Value) =>
    route`/service/api/ac/${sn}/ports?page=${page}&page_size=${pageSize}&access_token=`,
  getACTunnel: '/service/api/ac/tunnel?access_token=',
  getACTunnelUrl: '/service/api/ac/tunnel/create?access_token=',
};

const routers = {
  getKovIntfInfo: (sn: Value) => route`/service/api/router/${sn}/interfaces?access_token=`,
  getKovsubIntfInfo: (sn: Value, alias: Value) =>
    route`/service/api/router/${sn}/subinterfaces?alias=${alias}&access_token=`,
  triggerKovUpdate: (sn: Value) => route`/service/api/router/${sn}/trigger?access_token=`,
  getKovTriggerStatus: (sn: Value) => route`/service/api/router/${sn}/trigger/status?access_token=`,
};

const switches = {
  slotInfo: (sn: Value) => route`/service/api/switch/${sn}/slots?access_token=`,
  switchSlotPanel: (sn: Value) => route`/service/api/switch/${sn}/slots/panel?access_token=`,
  switchPortInfos: (sn: Value, page: Value, perPage: Value) =>
    route`/service/api/switch/${sn}/ports?page=${page}&per_page=${perPage}&access_token=`,
  portsList: (sn: Value, model: Value, devId: Value, slotId: Value) =>
    `${route`/switches/${sn}/panel?model=${model}&dev_id=${devId}&slot_id=${slotId}`}&accessKey={key}`,
  postSwitchPannel: '/switches/panel?accessKey={key}',
  getSwitchCctvList: (sn: Value) => `${route`/switches/${sn}/ports`}?accessKey={key}`,
  getSwitchCctvList2: (sn: Value) => `${route`/switches/${sn}/cameras`}?accessKey={key}`,
  getPortInfoUrl: (sn: Value) => route`/service/api/switch/${sn}/ports/info?access_token=`,
  getUplinkPort: (sn: Value) => route`/service/api/switch/${sn}/uplink?access_token=`,
  triggerSwitch: (sn: Value) => route`/service/api/switch/${sn}/ports/trigger?access_token=`,
  isruningPortAll: (sn: Value) => route`/service/api/switch/${sn}/ports/trigger/running?access_token=`,
  triggerPort: (sn: Value, flag: Value) => route`/service/api/switch/${sn}/poe/trigger?flag=${flag}&access_token=`,
  isruningPort: (sn: Value) => route`/service/api/switch/${sn}/poe/trigger/running?access_token=`,
  poeInfo: (sn: Value, pageSize: Value, pageIndex: Value, state: Value) =>
    route`/service/api/switch/${sn}/poe?page_size=${pageSize}&page_index=${pageIndex}&state=${state}&access_token=`,
  poePwr: (sn: Value) => route`/service/api/switch/${sn}/poe/power?access_token=`,
  restartPort: '/service/api/switch/poe/restart?access_token=',
  restartPortFep: (sn: Value) => route`/service/api/switch/${sn}/poe/restart?access_token=`,
  /** `ports`: one port's alias or a list of them. */
  portMsg: (sn: Value, ports: Value) => route`/service/api/switch/${sn}/ports/detail?ports=${ports}&access_token=`,
  portsConf: (sn: Value, port: Value) => route`/service/api/switch/${sn}/ports/conf?port=${port}&access_token=`,
  refreshPorts: (sn: Value, port: Value) => route`/service/api/switch/${sn}/ports/conf?port=${port}&access_token=`,
  portsConfAll: (sn: Value) => route`/service/api/switch/${sn}/ports/conf/list?access_token=`,
  putPorts: (sn: Value) => route`/service/api/switch/${sn}/ports/settings?access_token=`,
  putPortsAggregate: (sn: Value, aggregateId: Value) =>
    route`/service/api/switch/${sn}/aggregate/${aggregateId}/settings?access_token=`,
  aggregationSet: (sn: Value) => route`/service/api/switch/${sn}/aggregate?access_token=`,
  getAggregationSet: (sn: Value) => route`/service/api/switch/${sn}/aggregate?access_token=`,
  getAggregationList: (sn: Value, pageSize: Value, pageIndex: Value) =>
    route`/service/api/switch/${sn}/aggregate/list?page_size=${pageSize}&page_index=${pageIndex}&access_token=`,
  interfaceflow: '/logbiz/api/switch/ports/flow?access_token=',
  flowShow: (sn: Value, groupId: Value) =>
    route`/logbiz/api/switch/${sn}/ports/flow/history?group_id=${groupId}&access_token=`,
  getVlanList: (sn: Value) => route`/service/api/switch/${sn}/vlan?access_token=`,
  addVlan: (sn: Value, vlan: Value) => route`/service/api/switch/${sn}/vlan/${vlan}?access_token=`,
  delVlan: (sn: Value, vlan: Value) => route`/service/api/switch/${sn}/vlan/${vlan}?access_token=`,
  getVlanMode: (sn: Value) => route`/service/api/switch/${sn}/vlan/mode?access_token=`,
  setVlanMode: '/service/api/switch/vlan/mode?access_token=',
  getTypes_enum: '/service/api/device/port_link_type/types_enum?access_token=',
  getPort_link_type: (sn: Value) => route`/service/api/switch/${sn}/port_marks?access_token=`,
  setPort_link_type: (sn: Value) => route`/service/api/switch/${sn}/port_marks?access_token=`,
  triggerCommonmac: (sn: Value) => route`/service/api/switch/${sn}/mac/trigger?access_token=`,
  triggerCommonmacStatus: (sn: Value) => route`/service/api/switch/${sn}/mac/trigger/status?access_token=`,
  getMacinfo: (sn: Value) => route`/service/api/switch/${sn}/mac?access_token=`,
  getPortLoopNimbo: (sn: Value) => route`/service/api/switch/${sn}/loop?access_token=`,
  restPortLoopNimbo: (sn: Value) => route`/service/api/switch/${sn}/loop?access_token=`,
  lgpSupportUrl: (sn: Value) => route`/service/api/switch/${sn}/loop_guard/support?access_token=`,
  getLgpUrl: (sn: Value) => route`/service/api/switch/${sn}/loop_guard?access_token=`,
  lgpUpdateUrl: (sn: Value, on: Value) => route`/service/api/switch/${sn}/loop_guard?enable=${on}&access_token=`,
  dhcpsnoopingConf: (sn: Value) => route`/service/api/switch/${sn}/dhcp_snooping?access_token=`,
  triggerCableDiagnosis: (sn: Value, ports: Value) =>
    route`/service/api/switch/${sn}/cable/trigger?ports=${ports}&access_token=`,
  getCableDiagnosis: (sn: Value) => route`/service/api/switch/${sn}/cable/status?access_token=`,
  getCableDiagnosisLog: (sn: Value) => route`/service/api/switch/${sn}/cable?access_token=`,
  getSwitchL3InterfaceInfo: (sn: Value) => route`/service/api/switch/${sn}/l3/interfaces?access_token=`,
  addOrUpdateSwitchL3Interface: (sn: Value) => route`/service/api/switch/${sn}/l3/interfaces?access_token=`,
  deleteSwitchL3Interface: (sn: Value, id: Value) => route`/service/api/switch/${sn}/l3/interfaces/${id}?access_token=`,
  getSwitchL3StaticRouteInfo: (sn: Value, page: Value, perPage: Value) =>
    route`/service/api/switch/${sn}/l3/routes?page=${page}&per_page=${perPage}&access_token=`,
  addSwitchL3StaticRoute: (sn: Value) => route`/service/api/switch/${sn}/l3/routes?access_token=`,
  updateSwitchL3StaticRoute: (sn: Value, id: Value) => route`/service/api/switch/${sn}/l3/routes/${id}?access_token=`,
  deleteSwitchL3StaticRoute: (sn: Value, ids: Value) =>
    route`/service/api/switch/${sn}/l3/routes?ids=${ids}&access_token=`,
};

export const nimboPath = {
  ...proxies,
  ...account,
  ...networks,
  ...wireless,
  ...statistics,
  ...devices,
  ...controllers,
  ...routers,
  ...switches,
};
