/// <reference types="node" />
import http from 'node:http';
import type { AddressInfo } from 'node:net';
import { configure, developmentSettings } from '#/core/settings';
import type { useSimulator } from '#/testing/simulator';

/** A request of the phone. `route`: the service's own route, if the request goes through the cloud's proxy. */
export type SentRequest = { method: string; route: string; data: Record<string, unknown>; count: number };

/**
 * `cut`: the request never arrives. `lost`: the cloud carries it out, but its answer never arrives. `half`: the answer
 * reports success, and leaves out what was asked for. `silent`: no answer comes. A record is sent in place of the
 * cloud's answer. A text is sent as a web page, as from a Wi-Fi's sign-in. A function runs while the cloud's answer is
 * on its way, or once it is clear that none comes.
 */
export type Fault =
  | 'cut'
  | 'lost'
  | 'half'
  | 'silent'
  | ({ code: number; msg?: string } & Record<string, unknown>)
  | `<${string}`
  | (() => Promise<unknown>);

type Line = {
  requests: SentRequest[];
  /** Called for every request, in the order of their arrival, counted from 0. */
  fault: (request: SentRequest) => Fault | undefined | Promise<Fault | undefined>;
  /** From now on nothing fails, and counting begins anew. */
  mend(): void;
};

const bodyOf = (stream: http.IncomingMessage) =>
  new Promise<Buffer>((resolve) => {
    const parts: Buffer[] = [];
    stream.on('data', (part) => parts.push(part)).on('end', () => resolve(Buffer.concat(parts)));
  });

const parse = (body: Buffer) => {
  try {
    return JSON.parse(body.toString());
  } catch {
    return {};
  }
};

/** The long timeouts that have begun under `withShortTimeouts`. They end as soon as the cloud stays silent. */
let limits: (() => void)[] = [];

const endLimits = () => {
  for (const end of limits.splice(0)) end();
};

/** Returns what a request is for. If it goes through the cloud's proxy, that stands in its body. */
const readRequest = ({ method = '', url = '' }: http.IncomingMessage, body: Buffer, count: number): SentRequest => {
  const content = parse(body);
  const isProxied = url.includes('/proxy/') && typeof content.route === 'string';
  const route: string = isProxied ? content.route : url;
  return {
    method: isProxied ? content.method : method,
    route: route.replace(/[?&](access_token|accessKey)=.*/, ''),
    data: (isProxied ? content.data : content) ?? {},
    count,
  };
};

const sendAnswer = (response: http.ServerResponse, type: string, text: string | Buffer) =>
  response.writeHead(200, { 'content-type': type }).end(text);

/** Answers in place of the simulator, or breaks off. Returns false if the simulator is to get the request. */
const interrupt = (response: http.ServerResponse, fault: Fault | undefined): boolean => {
  if (fault === 'silent') endLimits();
  else if (fault === 'cut') response.destroy();
  else if (typeof fault === 'object') sendAnswer(response, 'application/json', JSON.stringify(fault));
  else if (typeof fault === 'string' && fault.startsWith('<')) sendAnswer(response, 'text/html', fault);
  else return false;
  return true;
};

/** Passes a request on to the simulator, and its answer back, unless the fault says otherwise. */
const passOn = (
  simulatorUrl: string,
  { method, url, headers: { host: _host, ...headers } }: http.IncomingMessage,
  body: Buffer,
  response: http.ServerResponse,
  fault: Fault | undefined,
) => {
  const onward = http.request(`${simulatorUrl}${url}`, { method, headers }, async (reply) => {
    const text = await bodyOf(reply);
    if (typeof fault === 'function') await fault();
    if (fault === 'lost') response.destroy();
    else if (fault === 'half') sendAnswer(response, 'application/json', JSON.stringify({ code: 0 }));
    else response.writeHead(reply.statusCode ?? 200, reply.headers).end(text);
  });
  onward.on('error', async () => {
    if (typeof fault === 'function') await fault();
    response.destroy();
  });
  onward.end(body);
};

/**
 * A line between the phone and the simulated cloud, or its devices, that fails as a test wants it. Call it after
 * `useSimulator`.
 */
export const useFaultyLine = (sim: ReturnType<typeof useSimulator>, face: '/cloud' | '/lan' | '/' = '/cloud'): Line => {
  const line: Line = {
    requests: [],
    fault: () => undefined,
    mend: () => {
      line.requests = [];
      line.fault = () => undefined;
    },
  };

  const server = http.createServer({ keepAliveTimeout: 0 }, async (request, response) => {
    const body = await bodyOf(request);
    let fault: Fault | undefined;
    if (request.url?.startsWith(face)) {
      const sentRequest = readRequest(request, body, line.requests.length);
      line.requests.push(sentRequest);
      fault = await line.fault(sentRequest);
    }
    if (!interrupt(response, fault)) passOn(sim.url, request, body, response, fault);
  });

  beforeAll(async () => {
    await new Promise<void>((resolve) => server.listen(0, resolve));
    const url = `http://localhost:${(server.address() as AddressInfo).port}`;
    configure(developmentSettings(url));
  });
  afterAll(() => {
    server.closeAllConnections();
    server.close();
  });
  return line;
};

/** Does the work with short pauses, and gives up a silent cloud at once. */
export const withShortTimeouts = async <T>(work: () => Promise<T>): Promise<T> => {
  const wait = globalThis.setTimeout;
  limits = [];
  const hurry = jest.spyOn(globalThis, 'setTimeout').mockImplementation(((run: () => void, ms = 0) => {
    if (ms < 5000) return wait(run, Math.min(ms, 20));
    limits.push(run);
    return wait(run, ms);
  }) as typeof setTimeout);
  try {
    return await work();
  } finally {
    hurry.mockRestore();
  }
};
