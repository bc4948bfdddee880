import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import { shellValue } from './shellValue';
import { asShell, shellLine } from './systemShell';

/** Whether an address answers the device; `result.connected` is then "true". */
export const kestroNeighborReachable = asShell(
  deviceCommand((sid: Sid, ip: string, atSecondAddress?: boolean, slow?: boolean, host?: Host) => ({
    host,
    sid,
    atSecondAddress,
    slow,
    method: 'devSta.get',
    module: 'neighborReachable',
    data: { ip },
    form: 'record',
    needsNumber: true,
    result: as<{ connected?: string } | undefined>,
  })),
);

type Bridge = 'br-lan' | 'br-wan';

/**
 * Gives a main device one more address, or removes it. With this address, the device reaches switches that aren't
 * configured yet, because they answer in the same range. `bridge`: the interface that gets the address.
 */
export const kestroSetProbeAddress = asShell(
  deviceCommand(
    (
      sid: Sid,
      sn: string,
      operation: 'add' | 'del',
      bridge: Bridge,
      atSecondAddress?: boolean,
      slow?: boolean,
      host?: Host,
    ) => ({
      ...shellLine(
        [sn],
        () => `ip addr ${shellValue('id', operation)} 10.44.77.100/24 dev ${shellValue('id', bridge)}`,
      ),
      host,
      sid,
      atSecondAddress,
      slow,
      form: 'record',
      needsNumber: true,
    }),
  ),
);

/** Returns the device's interface towards its switches, or null for models without switches. */
const bridgeOf = (productClass: string): Bridge | null => {
  if (productClass.includes('VU')) return 'br-lan';
  return productClass.includes('KIV') ? 'br-wan' : null;
};

/** Whether a switch is connected to a main device whose firmware can't tell that itself. */
export const detectNetExistSwitchDevice = async (sid: Sid, sn: string, productClass: string, host?: Host) => {
  const bridge = bridgeOf(productClass);
  if (!bridge) return { code: 0, existSwitchDevice: false };
  const changeAddress = (operation: 'add' | 'del') =>
    kestroSetProbeAddress(sid, sn, operation, bridge, undefined, undefined, host);
  await changeAddress('del');
  const { success: isAdded } = await changeAddress('add');
  const probe = isAdded ? await kestroNeighborReachable(sid, '10.44.77.200', undefined, undefined, host) : undefined;
  await changeAddress('del');
  const existSwitchDevice = !!probe?.success && probe.result?.connected === 'true';
  if (existSwitchDevice) console.log('there is a switch behind', productClass);
  return { code: 0, existSwitchDevice };
};
