import type { AclStaInfo } from '#/model/clients/aclClients';
import { clientTipOf } from './clientTipOf';

test.each<[string, Partial<AclStaInfo>]>([
  ['Since 07:30', { onlineTime: new Date().setHours(7, 30) }],
  ['Since 12/01 19:05', { onlineTime: new Date(2025, 11, 1, 19, 5).getTime() }],
  ['Online', {}],
  ['Playing games now', { isConfigAcl: true, nowAppGroup: '网络游戏' }],
])('%s', (text, client) => {
  expect(clientTipOf({ mac: '3a62.0c00.0563', onlineStatus: 'ON', ...client }).text).toBe(text);
});
