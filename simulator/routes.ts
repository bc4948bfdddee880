/// <reference types="node" />
import type { IncomingHttpHeaders } from 'node:http';
import type { Account, Device, Doc, Phone, World } from './world';

/** A request, with everything that its handler may need. */
export type SimulatedRequest = {
  world: World;
  /** The simulator's own address, for links in replies. */
  origin: string;
  method: string;
  path: string;
  /** Values of the `:names` in the path. */
  params: Record<string, string>;
  query: Record<string, string>;
  headers: IncomingHttpHeaders;
  /** The fields of JSON or of a form, otherwise `{text}`. A file in a form is `{name, data}`. */
  body: Doc;
  raw: Buffer;
  /** The simulated phone that sent the request, by its header `x-phone`. */
  phone: Phone;
};

export type SimulatedCloudRequest = SimulatedRequest & {
  account: Account;
  /** The login key. */
  key: string;
  /** The tenant that the login works in. */
  tenantId: number;
};
export type SimulatedDeviceRequest = SimulatedRequest & { device: Device };

/** An answer that is more than a JSON document with status 200. */
export class Answer {
  constructor(
    readonly body: unknown,
    readonly status = 200,
    readonly headers: Record<string, string | string[]> = {},
  ) {}
}

/** Returned by a handler, it breaks off the connection. */
export const NO_ANSWER = Symbol('nobody');

/** Thrown by a handler to refuse a request. The reply has its code and text. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
    readonly more: Doc = {},
  ) {
    super(message);
  }
}

export type Handler<A> = (ask: A) => unknown;

type Row<A> = { method: string; pattern: RegExp; names: string[]; handler: Handler<A>; open: boolean };

/**
 * A table of routes. `/device/:sn/ports` puts the second part into `params.sn`; a last `:rest*` takes all that follows.
 */
export class Routes<A> {
  private readonly rows: Row<A>[] = [];

  add(method: string, path: string, handler: Handler<A>, { open = false } = {}): void {
    const names: string[] = [];
    const pattern = path
      .split('/')
      .map((part) => {
        if (!part.startsWith(':')) return part.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
        names.push(part.slice(1).replace('*', ''));
        return part.endsWith('*') ? '(.*)' : '([^/]*)';
      })
      .join('/');
    this.rows.push({ method, pattern: new RegExp(`^${pattern}/?$`), names, handler, open });
  }

  /**
   * Returns the route with the fewest `:names`. Among equals the last added wins, so that a file can replace an answer.
   */
  find(method: string, path: string): { handler: Handler<A>; params: Record<string, string>; open: boolean } | null {
    let bestMatch: { row: Row<A>; match: RegExpExecArray } | null = null;
    for (const row of this.rows) {
      const match = row.method === method ? row.pattern.exec(path) : null;
      if (match && (!bestMatch || row.names.length <= bestMatch.row.names.length)) bestMatch = { row, match };
    }
    if (!bestMatch) return null;
    const { row, match } = bestMatch;
    const params: Record<string, string> = {};
    row.names.forEach((name, i) => {
      params[name] = decodeURIComponent(match[i + 1] ?? '');
    });
    return { handler: row.handler, params, open: row.open };
  }
}

const cloudRoutes = new Routes<SimulatedCloudRequest>();
const phoneRoutes = new Routes<SimulatedRequest>();

/**
 * Adds a service of the cloud, reached directly or through its proxy. The reply gets `code` 0 and an empty `msg` unless
 * it has its own. `open`: it needs no login.
 */
export const route = (
  method: string,
  path: string,
  handler: Handler<SimulatedCloudRequest>,
  options?: { open?: boolean },
) => cloudRoutes.add(method, path, handler, options);

/** Adds an answer about a phone's surroundings. The path is below `/phone`. */
export const phoneRoute = (method: string, path: string, handler: Handler<SimulatedRequest>) =>
  phoneRoutes.add(method, path, handler);

export { cloudRoutes, phoneRoutes };

type Pages = { serves: (device: Device) => boolean; port: number; routes: Routes<SimulatedDeviceRequest> };
const pages: Pages[] = [];

/**
 * Returns a function that adds web pages to one kind of device:
 * `const page = devicePages((device) => device.productType === 'LOQ')`, then `page('GET', '/home.cgi', handler)`.
 */
export const devicePages = (serves: Pages['serves'], port = 80) => {
  const routes = new Routes<SimulatedDeviceRequest>();
  pages.push({ serves, port, routes });
  return (method: string, path: string, handler: Handler<SimulatedDeviceRequest>) => routes.add(method, path, handler);
};

export const findDevicePage = (device: Device, port: number, method: string, path: string) => {
  const pagesOfDevice = pages.filter((page) => page.port === port && page.serves(device));
  if (!pagesOfDevice.length) return NO_ANSWER;
  for (const { routes } of pagesOfDevice) {
    const found = routes.find(method, path);
    if (found) return found;
  }
  return null;
};
