import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import { stamp } from './stamp';

type DeviceSession = { host?: Host; sid: Sid; atSecondAddress?: boolean; slow?: boolean };

/**
 * Returns functions that read, write and change settings which each device keeps for itself. `module`: which settings.
 * They are always read and written as a whole.
 */
export const ownDocument = <T extends object>(module: string) => {
  const read = deviceCommand((session: DeviceSession) => ({
    ...session,
    method: 'devConfig.get',
    module,
    form: 'guarded',
    needsData: true,
    result: as<T>,
  }));
  const write = deviceCommand((session: DeviceSession, data: T) => ({
    ...session,
    method: 'devConfig.set',
    module,
    data,
    form: 'guarded',
    result: () => true,
  }));
  const change = async (session: DeviceSession, edit: (document: T) => void) => {
    const document = stamp(await read(session));
    edit(document);
    return write(session, document);
  };
  return { read, write, change };
};
