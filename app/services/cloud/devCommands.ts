import { quotedJson } from '#/services/cloud/commandRelay';

/** Command lines for the cloud's relay. A "get" line returns a document; `settingLine` adds one to a "set" line. */
export const devCommands = {
  getFlowCtrl: 'dev_config get -m flowctrl',
  setFlowCtrl: 'dev_config set -m flowctrl',
  getWanLan: 'dev_config get -m network',
  setWanLan: 'dev_config set -m network',
  getWanTagSkill: 'dev_cap get -m wantag',
  getPortSkill: 'dev_cap get -m eth_port',
  getWebSkill: 'dev_cap get -m kestro',
  getMllb: 'dev_config get -m mllb',
  setMllb: 'dev_config set -m mllb',
  getRouteDb: `dev_sta get -m route_db '{"func":"state"}'`,
  setRouteDb: 'dev_config set -m route_db',
  getWireless: 'ac_config get -m wireless',
  getVuMacList: 'dev_sta get -m mactable_json',
} as const;

/** The whole line that writes a document. */
export const settingLine = (command: string, document: object): string =>
  `${command} ${quotedJson(document).replace(/'$/, " '")}`;
