import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import { stamp } from './stamp';

type At = { host?: Host; sid: Sid; second?: boolean; slow?: boolean };

/** Returns the calls for a document that each device keeps for itself. It is always read and written as a whole. */
export const ownDocument = <T extends object>(module: string) => {
  const read = deviceCommand((at: At) => ({
    ...at,
    method: 'devConfig.get',
    module,
    form: 'guarded',
    needsData: true,
    result: as<T>,
  }));
  const write = deviceCommand((at: At, data: T) => ({
    ...at,
    method: 'devConfig.set',
    module,
    data,
    form: 'guarded',
    result: () => true,
  }));
  const change = async (at: At, edit: (document: T) => void) => {
    const document = stamp(await read(at));
    edit(document);
    return write(at, document);
  };
  return { read, write, change };
};
