import { deviceCommand, type Sid } from './deviceCommand';
import { stamp } from './stamp';

/** A document that the network's main device keeps as it is given. */
export const kestroGetWirelan = deviceCommand((sid: Sid, slow?: boolean) => ({
  sid,
  slow,
  method: 'acConfig.get',
  module: 'wirelan',
  form: 'record',
}));

/** The stamps stay on the caller's document. */
export const kestroSetWirelan = deviceCommand((sid: Sid, document: object, slow?: boolean) => ({
  sid,
  slow,
  method: 'acConfig.set',
  module: 'wirelan',
  data: stamp(document),
  form: 'record',
}));
