import { as, deviceCommand, type Sid } from './deviceCommand';
import type { Stamps } from './stamp';

/** "deny": the clients that may not join. "allow": the only ones that may. */
type MacFilter = { type: 'deny' | 'allow'; macList: { mac: string; name: string }[] };
export type SsidMacFilter = MacFilter & { wlanId: number | string };

/**
 * Returns the commands that read and write one of a device's two lists of clients that may, or may not, join the Wi-Fi:
 * the list for all Wi-Fis, or the lists for single ones.
 */
const commandsFor = <Document extends object>(module: 'wirelessMacFilter' | 'ssidMacFilter') => ({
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
  commandsFor<MacFilter>('wirelessMacFilter');

/** The clients that single SSIDs refuse, or the only clients that they accept. */
export const { read: getKestroSsidMacFilter, write: setKestroSsidMacFilter } = commandsFor<{ list: SsidMacFilter[] }>(
  'ssidMacFilter',
);
