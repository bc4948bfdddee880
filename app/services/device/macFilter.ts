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

/** The clients that the network's Wi-Fi refuses, or the only clients that it accepts. */
export const { read: getKestroWirelessMacFilter, write: setKestroWirelessMacFilter } = filter('wirelessMacFilter');

/** The same for single SSIDs. */
export const { read: getKestroSsidMacFilter, write: setKestroSsidMacFilter } = filter('ssidMacFilter');
