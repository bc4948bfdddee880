import { I18n } from '#/core/text/I18n';

/** What devices with earlier firmware say, which speak Chinese only. */
const names: Record<string, string> = {
  网口配置: 'Port Configuration',
  云服务: 'Cloud Service',
  IP地址网段冲突检测: 'IP Conflict Detection',
  网口协商速率检测: 'Negotiation Speed Test',
  环路检测: 'Loop Detection',
  多DHCP服务器冲突检测: 'DHCP Test',
  路由配置: 'Routing Configuration',
  下一跳连通性: 'Next Hop',
  dns配置: 'DNS Configuration',
  云服务配置: 'Cloud Service Configuration',
  网口接线: 'Wire Connection',
  协商速率: 'Negotiation Speed',
  WAN口配置: 'WAN Configuration',
  PPPoE配置: 'PPPoE Configuration',
  检查获取DHCP动态地址: 'DHCP Test',
  WAN和LAN网络地址冲突检测: 'WAN and LAN Conflict Detection',
  IP会话数检查: 'IP Session Test',
  DHCP容量数检查: 'DHCP Pool Test',
  流控检查: 'Flow Control Test',
};

const tips: Record<string, string> = {
  可能导致无法上网: 'The device may not be able to access the Internet.',
  可能导致上网慢: 'The network speed may be slow.',
  可能导致用户无法获取IP地址: 'The client may not get IP address.',
  可能导致用户上网卡顿: 'The network speed may be slow.',
  可能导致无法连接云服务: 'You may not access the Cloud.',
};

const translate = (table: Record<string, string>, text: string, otherwise: string) => {
  if (I18n.locale.startsWith('zh')) return text;
  const known = table[text.trim()];
  return known ?? (/[\u4e00-\u9fa5]/.test(text) ? otherwise : text);
};

export const earlierName = (text = '') => translate(names, text, 'Common Test');
export const earlierTip = (text = '') => translate(tips, text.replaceAll('<br>', '\n'), '');
