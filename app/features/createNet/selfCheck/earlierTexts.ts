import { I18n } from '#/core/text/I18n';

/** The Chinese texts of devices with earlier firmware, with the keys of their translations. */
const names: Record<string, string> = {
  网口配置: 'portConfig',
  云服务: 'cloud',
  IP地址网段冲突检测: 'addressConflict',
  网口协商速率检测: 'linkSpeedTest',
  环路检测: 'loop',
  多DHCP服务器冲突检测: 'dhcpServers',
  路由配置: 'routes',
  下一跳连通性: 'nextHop',
  dns配置: 'dns',
  云服务配置: 'cloudConfig',
  网口接线: 'cables',
  协商速率: 'linkSpeed',
  WAN口配置: 'wan',
  PPPoE配置: 'pppoe',
  检查获取DHCP动态地址: 'dhcpServers',
  WAN和LAN网络地址冲突检测: 'wanAndLan',
  IP会话数检查: 'sessions',
  DHCP容量数检查: 'dhcpPool',
  流控检查: 'flowControl',
};

const tips: Record<string, string> = {
  可能导致无法上网: 'noInternet',
  可能导致上网慢: 'slow',
  可能导致用户无法获取IP地址: 'noAddress',
  可能导致用户上网卡顿: 'slow',
  可能导致无法连接云服务: 'noCloud',
};

const translate = (table: Record<string, string>, text: string, otherwise?: string) => {
  if (I18n.locale.startsWith('zh')) return text;
  const known = table[text.trim()];
  if (!known && !/[\u4e00-\u9fa5]/.test(text)) return text;
  const key = known ?? otherwise;
  return key ? I18n.t(`deviceCheck.earlier.${key}`) : '';
};

export const earlierName = (text = '') => translate(names, text, 'other');
export const earlierTip = (text = '') => translate(tips, text.replaceAll('<br>', '\n'));
