import type { AclStaInfo } from '#/model/clients/aclClients';
import { clientTipOf, isToday } from './clientTipOf';

const DAY_SECONDS = 86400;

test('today is a day of the phone’s clock', () => {
  const now = Date.now() / 1000;
  expect([now, now - DAY_SECONDS, Number.NaN].map(isToday)).toEqual([true, false, false]);
});

test.each<[string, Partial<AclStaInfo>]>([
  ['Since 07:30', { onlineTime: new Date().setHours(7, 30) }],
  ['Since 12/01', { onlineTime: new Date(2025, 11, 1).getTime() }],
  ['Online', {}],
  ['Playing games now', { isConfigAcl: true, nowAppGroup: '网络游戏' }],
])('%s', (text, client) => {
  expect(clientTipOf({ mac: '3a62.0c00.0563', onlineStatus: 'ON', ...client }).text).toBe(text);
});
