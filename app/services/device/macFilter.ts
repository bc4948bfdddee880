import { as, deviceCommand, type Sid } from './deviceCommand';
import type { Stamps } from './stamp';

/** "deny": the clients that may not join. "allow": the only ones that may. */
type MacFilter = { type: 'deny' | 'allow'; macList: { mac: string; name: string }[] };
export type SsidMacFilter = MacFilter & { wlanId: number | string };

const filter = <Document extends object>(module: 'wirelessMacFilter' | 'ssidMacFilter') => ({
  read: deviceCommand((sid: Sid) => ({
    sid,
    method: 'acConfig.get',
    module,
    noParse: true,
    form: 'record',
    result: as<Document | undefined>,
  })),
  write: deviceCommand((sid: Sid, document: Document & Partial<Stamps>) => ({
    sid,
    method: 'acConfig.set',
    module,
    data: document,
    form: 'record',
  })),
});

/** The clients that the network's Wi-Fi refuses, or the only clients that it accepts. */
export const { read: getKestroWirelessMacFilter, write: setKestroWirelessMacFilter } =
  filter<MacFilter>('wirelessMacFilter');

/** The same for single SSIDs. */
export const { read: getKestroSsidMacFilter, write: setKestroSsidMacFilter } = filter<{ list: SsidMacFilter[] }>(
  'ssidMacFilter',
);
