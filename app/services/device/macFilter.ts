import { deviceCommand, type Sid } from './deviceCommand';

const filter = (module: 'wirelessMacFilter' | 'ssidMacFilter') => ({
  read: deviceCommand((sid: Sid) => ({ sid, method: 'acConfig.get', module, noParse: true, form: 'record' })),
  write: deviceCommand((sid: Sid, document: object) => ({
    sid,
    method: 'acConfig.set',
    module,
    data: document,
    form: 'record',
  })),
});

/** Who may not, or who alone may, join the network's Wi-Fi. */
export const { read: getKestroWirelessMacFilter, write: setKestroWirelessMacFilter } = filter('wirelessMacFilter');

/** The same for single SSIDs. */
export const { read: getKestroSsidMacFilter, write: setKestroSsidMacFilter } = filter('ssidMacFilter');

export const getKestroSsidMacFilterGroupNum = deviceCommand((sid: Sid) => ({
  sid,
  method: 'devSta.get',
  module: 'ssidMacFilter',
  data: { action: 'get_total_ssidacl_num' },
  noParse: true,
  form: 'record',
}));
