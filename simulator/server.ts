/// <reference types="node" />
import { readdirSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import { deviceAtAddress, phoneWithId } from './air';
import { answerCloud } from './answerCloud';
import { inChinese, speaksChinese } from './chinese';
import { clientPage } from './clientPages';
import { consolePage, readWorld } from './console';
import { parseBody, readAll } from './request';
import { Answer, findDevicePage, NO_ANSWER, phoneRoutes, Refusal, type SimulatedRequest } from './routes';
import { tunnelTo } from './tunnels';
import { passOn, serveBuild, settingsScript } from './web';
import type { World } from './world';

/** The files in these folders add their routes when they are loaded. */
for (const folder of ['cloud', 'device', 'phone']) {
  for (const file of readdirSync(join(__dirname, folder)).sort()) {
    if (/(?<!\.test|\.d)\.ts$/.test(file)) require(join(__dirname, folder, file));
  }
}

export type Web = { edition: string; folder: string; devServer: string };

const answerDevice = async (request: SimulatedRequest, path: string): Promise<unknown> => {
  const [, host = '', port = '80', rest = ''] = /^([^/]+)\/(\d+)(.*)$/.exec(path) ?? [];
  const behindTunnel = tunnelTo(request.world, host, Number(port));
  const device = behindTunnel ?? deviceAtAddress(request.world, request.phone, host);
  if (!device) return clientPage(request.world, host, Number(port)) ?? NO_ANSWER;
  const found = findDevicePage(device, behindTunnel ? 80 : Number(port), request.method, rest || '/');
  if (found === NO_ANSWER) return NO_ANSWER;
  if (!found) return new Answer('Not Found', 404, { 'content-type': 'text/plain' });
  return found.handler({ ...request, device, path: rest || '/', params: found.params });
};

const answerPhone = (request: SimulatedRequest): unknown => {
  const found = phoneRoutes.find(request.method, request.path);
  if (!found) return new Answer({ code: 404, msg: `The phone has nothing at ${request.path}` }, 404);
  return found.handler({ ...request, params: found.params });
};

/** Browsers hide these headers from a page, so they are sent with `x-` in front. */
const visible = (headers: Answer['headers']) => {
  const out: Answer['headers'] = {};
  for (const [name, value] of Object.entries(headers)) {
    out[name] = value;
    if (/^(set-cookie|www-authenticate)$/i.test(name)) {
      delete out[name];
      out[`x-${name.toLowerCase()}`] = Array.isArray(value) ? value.join(', ') : value;
    }
  }
  return out;
};

const write = (response: ServerResponse, given: unknown) => {
  if (given === NO_ANSWER) {
    response.destroy();
    return;
  }
  const answer = given instanceof Answer ? given : new Answer(given ?? {});
  const isData = Buffer.isBuffer(answer.body) || typeof answer.body === 'string';
  const data = isData ? (answer.body as Buffer | string) : JSON.stringify(answer.body);
  response.writeHead(answer.status, {
    'content-type': isData ? 'text/html; charset=utf-8' : 'application/json; charset=utf-8',
    'cache-control': 'no-store',
    ...visible(answer.headers),
  });
  response.end(data);
};

export const answer = async (world: World, web: Web, request: IncomingMessage, response: ServerResponse) => {
  const origin = `http://${request.headers.host ?? 'localhost'}`;
  const url = new URL(request.url ?? '/', origin);
  const path = url.pathname;
  if (path === '/settings.js') {
    const script = settingsScript(web.edition, { deviceKey: world.deviceKey });
    response
      .writeHead(200, { 'content-type': 'text/javascript; charset=utf-8', 'cache-control': 'no-store' })
      .end(script);
    return;
  }
  const section = /^\/(cloud4?|lan|phone|pages|console|world)(?=\/|$)/.exec(path)?.[1];
  if (!section) {
    if (web.devServer) passOn(web.devServer, request, response);
    else serveBuild(web.folder, request, response, decodeURIComponent(path));
    return;
  }
  const raw = await readAll(request);
  const headers = { ...request.headers };
  if (headers['x-cookie']) headers.cookie = `${headers['x-cookie']}`;
  const ask: SimulatedRequest = {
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
    if (section === 'lan') write(response, await answerDevice(ask, ask.path.slice(1)));
    else if (section === 'phone') write(response, await answerPhone(ask));
    else if (section === 'console') write(response, consolePage(ask));
    else if (section === 'world') write(response, readWorld(ask));
    else {
      const reply = await answerCloud(ask, section);
      write(response, speaksChinese(ask) ? inChinese(reply) : reply);
    }
  } catch (error) {
    if (error instanceof Refusal) {
      write(response, { code: error.code, msg: error.message, ...error.more });
      return;
    }
    console.error(request.method, path, error);
    write(response, new Answer({ code: 500, msg: String(error) }, 500));
  }
};
