import { I18n } from '#/core/text/I18n';
import { checkVpnBaseArgs } from './spare';

const good = { startAddr: '10.1.1.10', endAddr: '10.1.1.20', dns: '8.8.8.8', secretKey: 'k3y' };
const lan = { ipAddr: '192.168.1.1', ipMask: '255.255.255.0', name: 'LAN' };

test.each<[object, object[], string, object]>([
  [{}, [lan], '', {}],
  [{}, [{ ...lan, ipAddr: '10.1.1.1', ipMask: '' }], '', {}],
  [{ startAddr: '10.1.1' }, [], 'vpnConfig.startAddrErr', {}],
  [{ dns: '' }, [], 'vpnConfig.dnsErr', {}],
  [{ secretKey: ' ' }, [], 'vpnConfig.secretKeyErr', {}],
  [{ endAddr: '10.1.2.20' }, [], 'vpnConfig.nosameNetErr', {}],
  [{ startAddr: '10.1.1.1' }, [], 'vpnConfig.addressError', { address: I18n.t('vpnConfig.addressStartTitle') }],
  [{ endAddr: '10.1.1.255' }, [], 'vpnConfig.addressError', { address: I18n.t('vpnConfig.addressEndTitle') }],
  [{ endAddr: '10.1.1.10' }, [], 'vpnConfig.samAddr', {}],
  [{ startAddr: '10.1.1.30' }, [], 'vpnConfig.samAddr', {}],
  [{}, [lan, { ...lan, ipAddr: '10.1.1.99', name: '', alias: 'WAN1' }], 'vpnConfig.sameNetErr', { port: 'WAN1' }],
  [{}, [{ ...lan, ipAddr: '10.1.9.1', ipMask: '255.255.0.0' }], 'vpnConfig.sameNetErr', { port: 'LAN' }],
])('%j beside %j: %s', (change, interfaces, key, params) => {
  expect(checkVpnBaseArgs({ ...good, ...change }, interfaces)).toEqual({
    isValid: !key,
    msg: key && I18n.t(key, params),
  });
});
