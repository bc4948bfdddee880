/// <reference types="node" />
import type { IncomingHttpHeaders } from 'node:http';
import type { Account, Device, Doc, Phone, World } from './world';

/** What somebody asked, with everything that an answer may need. */
export type Ask = {
  world: World;
  /** The address of this simulator, for replies that carry addresses. */
  origin: string;
  method: string;
  path: string;
  /** Values of the `:names` in the path. */
  params: Record<string, string>;
  query: Record<string, string>;
  headers: IncomingHttpHeaders;
  /** JSON and forms are parsed; anything else is its text. A form with files gives `{field: text or {name, data}}`. */
  body: Doc;
  raw: Buffer;
  /** Who asks: the simulated phone named in the header `x-phone`. */
  phone: Phone;
};

export type CloudAsk = Ask & {
  account: Account;
  /** The login, and the tenant that it works in. */
  key: string;
  tenantId: number;
};
export type DeviceAsk = Ask & { device: Device };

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

/** Thrown by a handler of the cloud or of a device: the reply is `{code, msg}`. */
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

/** A table of routes. `/device/:sn/ports` puts the second part into `params.sn`; a last `:rest*` takes all that follows. */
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

  /** The route with the fewest names wins; of equals, the one added last, so that a family can replace a simple answer. */
  find(method: string, path: string): { handler: Handler<A>; params: Record<string, string>; open: boolean } | null {
    let best: { row: Row<A>; found: RegExpExecArray } | null = null;
    for (const row of this.rows) {
      const found = row.method === method ? row.pattern.exec(path) : null;
      if (found && (!best || row.names.length <= best.row.names.length)) best = { row, found };
    }
    if (!best) return null;
    const { row, found } = best;
    const params: Record<string, string> = {};
    row.names.forEach((name, i) => {
      params[name] = decodeURIComponent(found[i + 1] ?? '');
    });
    return { handler: row.handler, params, open: row.open };
  }
}

const cloudRoutes = new Routes<CloudAsk>();
const phoneRoutes = new Routes<Ask>();

/**
 * A service of the cloud, whether it is reached through the proxy or directly. The reply gets `code` 0 and an empty
 * `msg` unless it has its own; throw a `Refusal` for anything else. `open`: needs no login.
 */
export const route = (method: string, path: string, handler: Handler<CloudAsk>, options?: { open?: boolean }) =>
  cloudRoutes.add(method, path, handler, options);

/** What a simulated phone asks about its surroundings: paths below `/phone`. */
export const phoneRoute = (method: string, path: string, handler: Handler<Ask>) =>
  phoneRoutes.add(method, path, handler);

export { cloudRoutes, phoneRoutes };

type Pages = { serves: (device: Device) => boolean; port: number; routes: Routes<DeviceAsk> };
const pages: Pages[] = [];

/**
 * The pages of one kind of device at one port: `const page = devicePages((device) => device.productType === 'LOQ')`,
 * then `page('GET', '/home.cgi', handler)`.
 */
export const devicePages = (serves: Pages['serves'], port = 80) => {
  const routes = new Routes<DeviceAsk>();
  pages.push({ serves, port, routes });
  return (method: string, path: string, handler: Handler<DeviceAsk>) => routes.add(method, path, handler);
};

export const findDevicePage = (device: Device, port: number, method: string, path: string) => {
  const own = pages.filter((page) => page.port === port && page.serves(device));
  if (!own.length) return NO_ANSWER;
  for (const { routes } of own) {
    const found = routes.find(method, path);
    if (found) return found;
  }
  return null;
};
