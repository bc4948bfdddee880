/// <reference types="node" />
import { readdirSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import { deviceAtAddress, phoneWithId } from './air';
import { answerCloud } from './answerCloud';
import { translateFor } from './chinese';
import { clientPageOf } from './clientPages';
import { answerConsole, answerWorld } from './console';
import { parseBody, readAll } from './request';
import { Answer, findDevicePage, NO_ANSWER, phoneRoutes, Refusal, type SimulatedRequest } from './routes';
import { deviceBehindTunnel } from './tunnels';
import { makeSettingsScript, passRequestOn, serveBuild } from './web';
import { refusalPage } from './webPage';
import type { World } from './world';

/** The files in these folders add their routes when they are loaded. */
for (const folder of ['cloud', 'device', 'phone']) {
  for (const file of readdirSync(join(__dirname, folder)).sort()) {
    if (/(?<!\.test|\.d)\.ts$/.test(file)) require(join(__dirname, folder, file));
  }
}

export type Web = { edition: string; folder: string; devServer: string };

/**
 * Answers a request to a device. The path is `<address>/<port>/…`; the phone's Wi-Fi or a tunnel decides which device
 * has the address.
 */
const answerDevice = async (request: SimulatedRequest, path: string): Promise<unknown> => {
  const [, host = '', port = '80', devicePath = ''] = /^([^/]+)\/(\d+)(.*)$/.exec(path) ?? [];
  const behindTunnel = deviceBehindTunnel(request.world, host, Number(port));
  const device = behindTunnel ?? deviceAtAddress(request.world, request.phone, host);
  if (!device) return clientPageOf(request, host, Number(port)) ?? NO_ANSWER;
  const page = findDevicePage(device, behindTunnel ? 80 : Number(port), request.method, devicePath || '/');
  if (page === NO_ANSWER) return NO_ANSWER;
  if (!page) return new Answer('Not Found', 404, { 'content-type': 'text/plain' });
  return page.handler({ ...request, device, path: devicePath || '/', params: page.params });
};

const answerPhone = (request: SimulatedRequest): unknown => {
  const phonePage = phoneRoutes.find(request.method, request.path);
  if (!phonePage) return new Answer({ code: 404, msg: `The phone has nothing at ${request.path}` }, 404);
  return phonePage.handler({ ...request, params: phonePage.params });
};

/** Browsers hide these headers from a page, so they are sent with `x-` in front. */
const makeVisible = (headers: Answer['headers']) => {
  const visibleHeaders: Answer['headers'] = {};
  for (const [name, value] of Object.entries(headers)) {
    visibleHeaders[name] = value;
    if (/^(set-cookie|www-authenticate)$/i.test(name)) {
      delete visibleHeaders[name];
      visibleHeaders[`x-${name.toLowerCase()}`] = Array.isArray(value) ? value.join(', ') : value;
    }
  }
  return visibleHeaders;
};

/** Sends what a handler has returned: JSON, a text or an `Answer`. `NO_ANSWER` breaks off the connection. */
const sendReply = (response: ServerResponse, reply: unknown) => {
  if (reply === NO_ANSWER) {
    response.destroy();
    return;
  }
  const answer = reply instanceof Answer ? reply : new Answer(reply ?? {});
  const isData = Buffer.isBuffer(answer.body) || typeof answer.body === 'string';
  const data = isData ? (answer.body as Buffer | string) : JSON.stringify(answer.body);
  response.writeHead(answer.status, {
    'content-type': isData ? 'text/html; charset=utf-8' : 'application/json; charset=utf-8',
    'cache-control': 'no-store',
    ...makeVisible(answer.headers),
  });
  response.end(data);
};

/**
 * Answers all requests to the simulator. The first part of the path tells which simulated part is asked: the cloud, a
 * device in a LAN, or the phone. Without one the application itself is served.
 */
export const answerRequest = async (world: World, web: Web, request: IncomingMessage, response: ServerResponse) => {
  const origin = `http://${request.headers.host ?? 'localhost'}`;
  const url = new URL(request.url ?? '/', origin);
  const path = url.pathname;
  if (path === '/settings.js') {
    const script = makeSettingsScript(web.edition, { deviceKey: world.deviceKey });
    response
      .writeHead(200, { 'content-type': 'text/javascript; charset=utf-8', 'cache-control': 'no-store' })
      .end(script);
    return;
  }
  const section = /^\/(cloud4?|lan|phone|pages|console|world)(?=\/|$)/.exec(path)?.[1];
  if (!section) {
    if (web.devServer) passRequestOn(web.devServer, request, response);
    else serveBuild(web.folder, request, response, decodeURIComponent(path));
    return;
  }
  const raw = await readAll(request);
  const headers = { ...request.headers };
  // Browsers don't let a page set its cookies for devices, so they come with `x-` in front.
  if (headers['x-cookie']) headers.cookie = `${headers['x-cookie']}`;
  const simulatedRequest: SimulatedRequest = {
    world,
    origin,
    method: request.method ?? 'GET',
    path: path.slice(section.length + 1) || '/',
    params: {},
    query: Object.fromEntries(url.searchParams),
    headers,
    body: parseBody(raw, headers['content-type']),
    raw,
    phone: phoneWithId(world, `${headers['x-phone'] ?? url.searchParams.get('phone') ?? 'phone'}`),
  };
  try {
    if (section === 'lan') sendReply(response, await answerDevice(simulatedRequest, simulatedRequest.path.slice(1)));
    else if (section === 'phone') sendReply(response, await answerPhone(simulatedRequest));
    else if (section === 'console') sendReply(response, answerConsole(simulatedRequest));
    else if (section === 'world') sendReply(response, answerWorld(simulatedRequest));
    else {
      sendReply(response, translateFor(simulatedRequest, await answerCloud(simulatedRequest, section)));
    }
  } catch (error) {
    if (error instanceof Refusal) {
      const refusal = { code: error.code, msg: error.message, ...error.more };
      const isPage = `${headers.accept}`.includes('text/html');
      sendReply(response, isPage ? refusalPage(simulatedRequest, error) : translateFor(simulatedRequest, refusal));
      return;
    }
    console.error(request.method, path, error);
    sendReply(response, new Answer({ code: 500, msg: String(error) }, 500));
  }
};
