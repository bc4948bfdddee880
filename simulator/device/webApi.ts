import { randomBytes } from 'node:crypto';
import { lanOf } from '../air';
import { bridgesForCommand } from '../bridges';
import { decipher } from '../cipher';
import { hasWebApi } from '../models';
import { Answer, devicePages, NO_ANSWER, Refusal, type SimulatedDeviceRequest } from '../routes';
import type { Device, Doc, Lan, World } from '../world';
import { hasHabit, writeInStyle } from './replyStyle';

const SESSION_IDLE_MS = 30 * 60 * 1000;
const WARN_AFTER_FAILURES = 5;
const LOCK_AFTER_FAILURES = 10;
const LOCK_MS = 60 * 1000;

export const page = devicePages((device) => hasWebApi(device.productType));

export type Call = { world: World; device: Device; lan: Lan; data: Doc; params: Doc; method: string; module: string };

const commands = new Map<string, (call: Call) => unknown>();

/** Adds a command to the devices' web API. The handler returns the reply's `data`, or throws a `Refusal`. */
export const command = (method: string, module: string, handler: (call: Call) => unknown) =>
  commands.set(`${method} ${module}`, handler);

/** Like `command`, for modules that managed switches answer in a way of their own. */
export const switchCommand = (method: string, module: string, handler: (call: Call) => unknown) =>
  commands.set(`FEP ${method} ${module}`, handler);

/** Like `command`, for wireless bridges. */
export const bridgeCommand = (method: string, module: string, handler: (call: Call) => unknown) =>
  commands.set(`PYK ${method} ${module}`, handler);

const documentsFor = ({ device, lan, method }: Call): Doc =>
  method.startsWith('acConfig') ? lan.documents : device.documents;

/** Returns the document of a module, and creates it at the first request. */
export const documentOf = (call: Call, makeDocument: (call: Call) => Doc): Doc => {
  const documents = documentsFor(call);
  documents[call.module] ??= makeDocument(call);
  return documents[call.module];
};

const success = () => ({ code: 0, result: 'success' });

/** Adds a document that is read and written as a whole. `onWrite` runs after a write. */
export const configDocument = (
  kind: 'devConfig' | 'acConfig',
  module: string,
  makeDocument: (call: Call) => Doc,
  onWrite?: (call: Call, before: Doc) => void,
) => {
  command(`${kind}.get`, module, (call) => structuredClone(documentOf(call, makeDocument)));
  command(`${kind}.set`, module, (call) => {
    const before = documentOf(call, makeDocument);
    documentsFor(call)[module] = structuredClone(call.data);
    onWrite?.(call, before);
    return success();
  });
};

/**
 * Adds the commands for a list, such as the access rules, whose entries are read together, but added, updated and
 * removed one by one. `keyName` is the field that tells the entries apart.
 */
export const configList = (
  module: string,
  listName: string,
  keyName: string,
  makeDocument: (call: Call) => Doc = () => ({ [listName]: [] }),
) => {
  const entriesOf = (call: Call): Doc[] => documentOf(call, makeDocument)[listName];
  const sentEntriesOf = ({ data }: Call): Doc[] => (Array.isArray(data[listName]) ? data[listName] : [data]);
  const hasSameKey = (a: Doc, b: Doc) => `${a[keyName]}` === `${b[keyName]}`;
  const read = (call: Call) => structuredClone(documentOf(call, makeDocument));
  command('devConfig.get', module, read);
  command('devSta.get', module, read);
  command('devConfig.add', module, (call) => {
    for (const sentEntry of sentEntriesOf(call)) {
      if (sentEntry[keyName] === undefined || sentEntry[keyName] === '') sentEntry[keyName] = `${call.world.nextId()}`;
      if (entriesOf(call).some((entry) => hasSameKey(entry, sentEntry)))
        return { code: 1, err: `${sentEntry[keyName]} exists already` };
      entriesOf(call).push(structuredClone(sentEntry));
    }
    return success();
  });
  command('devConfig.update', module, (call) => {
    for (const sentEntry of sentEntriesOf(call)) {
      const index = entriesOf(call).findIndex((entry) => hasSameKey(entry, sentEntry));
      if (index < 0) return { code: 1, err: `${sentEntry[keyName]} does not exist` };
      entriesOf(call)[index] = structuredClone(sentEntry);
    }
    return success();
  });
  command('devConfig.del', module, (call) => {
    const removedEntries = sentEntriesOf(call);
    const document = documentOf(call, makeDocument);
    document[listName] = entriesOf(call).filter(
      (entry) => !removedEntries.some((removedEntry) => hasSameKey(entry, removedEntry)),
    );
    return success();
  });
};

const isPasswordRight = (device: Device, { password = '', encry }: Doc, key: string) =>
  (encry === true || encry === 'true' ? decipher(password, key) : password) === device.password;

/**
 * Answers a login to a device: the right password opens a session, and after ten wrong ones the device locks itself for
 * a minute.
 */
export const logIn = ({ world, device, body }: SimulatedDeviceRequest): Doc => {
  const now = world.clock.now();
  const { username, ...params } = (body.params ?? {}) as Doc;
  if (device.lockedUntil > now) {
    const seconds = Math.ceil((device.lockedUntil - now) / 1000);
    return { code: 1, error: `登录失败次数超限，请${seconds}秒后再试` };
  }
  if (username === 'admin' && isPasswordRight(device, params, world.deviceKey)) {
    const sid = randomBytes(16).toString('hex');
    device.failedLogins = 0;
    device.sessions.set(sid, { sid, since: now, lastUsed: now });
    return { code: 0, data: { sid, token: sid } };
  }
  // Bridges don't count wrong passwords.
  if (device.productType === 'PYK') return { code: 0 };
  device.failedLogins += 1;
  if (device.failedLogins >= LOCK_AFTER_FAILURES) {
    device.lockedUntil = now + LOCK_MS;
    device.failedLogins = 0;
    return { code: 1, error: `登录失败次数超限，请${LOCK_MS / 1000}秒后再试` };
  }
  if (device.failedLogins < WARN_AFTER_FAILURES) return { code: 0 };
  return { code: 1, error: `用户名密码错误，还剩下${LOCK_AFTER_FAILURES - device.failedLogins}次尝试机会` };
};

/** Tells whether the session in the request is valid, and prolongs it. */
const isLoggedIn = ({ world, device, query }: SimulatedDeviceRequest) => {
  const session = device.sessions.get(query.auth ?? '');
  const now = world.clock.now();
  if (!session || session.lastUsed + SESSION_IDLE_MS < now) {
    device.sessions.delete(query.auth ?? '');
    return false;
  }
  session.lastUsed = now;
  return true;
};

/**
 * Lets a simulated device run a command of its web API, such as "devSta.get" for the module "networkId", and returns the
 * reply. Phones send commands directly or through the simulated cloud. A bridge may pass them on to others.
 */
export const runCommand = (world: World, device: Device, method: string, params: Doc): Doc => {
  const module = `${params.module ?? ''}`;
  const handler = commands.get(`${device.productType} ${method} ${module}`) ?? commands.get(`${method} ${module}`);
  if (!handler) {
    console.warn(`${device.productClass} knows no ${method} ${module}`);
    return { code: 1, error: `unknown module ${module}` };
  }
  const data = typeof params.data === 'object' && params.data ? structuredClone(params.data) : {};
  try {
    const targets = device.productType === 'PYK' ? bridgesForCommand(world, device, method, module, data) : [device];
    const results = targets.map((target) =>
      handler({ world, device: target, lan: lanOf(world, target), data, params, method, module }),
    );
    return results[0] === undefined ? { code: 0 } : { code: 0, data: results[0] };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    const { code, message } = error;
    // Managed switches put the error into `data`.
    return device.productType === 'FEP' ? { code: 0, data: { code, err: message } } : { code, error: message };
  }
};

/** Runs a command and returns the reply in the device's own style. */
export const runCommandInStyle = (world: World, device: Device, method: string, params: Doc): Doc => {
  const reply = runCommand(world, device, method, params);
  const moduleOfDevice = { world, device, module: `${params.module ?? ''}` };
  return 'data' in reply ? { ...reply, data: writeInStyle(moduleOfDevice, method, reply.data) } : reply;
};

/** Answers requests of phones to a device's web API: one command, or several at once (`cmdArr`). */
const answerCommand = ({ world, device, body }: SimulatedDeviceRequest): Doc => {
  const { method = '', params = {} } = body;
  if (params.device !== 'mobile') return { code: 1, error: 'unknown device' };
  const isText = params.noParse && !hasHabit({ world, device, module: `${params.module ?? method}` }, 'parsed');
  /** With `noParse` most devices return the data as JSON text. */
  const encodeData = (data: unknown) => (isText && data !== undefined ? JSON.stringify(data) : data);
  if (method !== 'cmdArr') {
    const reply = runCommandInStyle(world, device, method, params);
    return 'data' in reply ? { ...reply, data: encodeData(reply.data) } : reply;
  }
  const list = (params.params ?? []) as Doc[];
  const runOne = (entry: Doc) => {
    const reply = runCommandInStyle(world, device, entry.method, entry.params ?? {});
    // In a batch, managed switches return only the data.
    return device.productType === 'FEP' && 'data' in reply ? reply.data : reply;
  };
  return { code: 0, data: encodeData(list.map((entry) => encodeData(runOne(entry)))) };
};

/** Tells whether a command keeps the device busy. It then answers nothing, not even that command. */
const isSilent = ({ world, device }: SimulatedDeviceRequest) => (device.documents.silentUntil ?? 0) > world.clock.now();

/** Returns a handler that answers only with a valid session. A busy device answers nothing. */
export const withSession =
  (handler: (request: SimulatedDeviceRequest) => unknown) => (request: SimulatedDeviceRequest) => {
    if (isSilent(request)) return NO_ANSWER;
    if (!isLoggedIn(request))
      return new Answer({ code: 2, error: 'session expired' }, request.device.productType === 'FEP' ? 403 : 200);
    const answer = handler(request);
    return isSilent(request) ? NO_ANSWER : answer;
  };

const API = '/cgi-bin/luci/api';

page('POST', `${API}/auth`, (request) =>
  request.body.method === 'login' ? logIn(request) : { code: 1, error: 'unknown method' },
);
const PING_TIMEOUT_MS = 4000;

page(
  'POST',
  `${API}/cmd`,
  withSession((request) => {
    const answer = answerCommand(request);
    const isUnheard = request.device.productType === 'PYK' && `${answer.data}`.includes(' 100% packet loss');
    return isUnheard ? request.world.clock.wait(PING_TIMEOUT_MS).then(() => answer) : answer;
  }),
);
page('POST', `${API}/quickset`, withSession(answerCommand));

const systemCalls = new Map<string, (call: Call) => unknown>();

/** Adds a call on one of the API's other paths: `system`, `common` or `wireless`. */
export const systemCall = (path: string, method: string, handler: (call: Call) => unknown) =>
  systemCalls.set(`${path} ${method}`, handler);

for (const path of ['system', 'common', 'wireless']) {
  page(
    'POST',
    `${API}/${path}`,
    withSession(({ world, device, body }) => {
      const { method = '', params = {} } = body;
      const handler = systemCalls.get(`${path} ${method}`);
      if (!handler) return { code: 1, error: `unknown method ${method}` };
      const result = handler({ world, device, lan: lanOf(world, device), data: params, params, method, module: path });
      return { code: 0, data: result ?? success() };
    }),
  );
}
