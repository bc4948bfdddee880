/// <reference types="node" />
import { isPrivateAddress } from '../../app/core/privateAddress';

type Headers = Record<string, string>;
type Body = { string?: string; base64?: string };
export type Request = { method: string; url: string; headers: Headers; data?: Body };
export type Reply = { status: number; url: string; headers: Headers; body: Buffer };

const separate = (cookies: string) => cookies.split(/,\s*(?=[^;,]+=)/);

/** Returns why Android or an iPhone would refuse to send a request that browsers and Node accept. */
const refusalOf = ({ method, headers, data }: Request) => {
  const hasType = Object.keys(headers).some((name) => name.toLowerCase() === 'content-type');
  if (method === 'GET') return data?.string ? 'A GET with a body' : '';
  return typeof data?.string === 'string' && !hasType ? 'A text without its content-type' : '';
};

const bodyOf = (data?: Body) => data?.string ?? (data?.base64 ? Buffer.from(data.base64, 'base64') : undefined);

/** Sends the phone's requests, and its questions about the surroundings, to the simulator. */
export class Air {
  /** How many answers the phone waits for. */
  waiting = 0;
  private readonly cookies = new Map<string, Map<string, string>>();
  private readonly phone = Math.random().toString(16).slice(2, 14).padEnd(12, '0');

  constructor(
    private readonly simulator: string,
    private readonly fail: (fault: string) => void,
  ) {}

  private async fetch(url: string, options: RequestInit): Promise<Response> {
    this.waiting += 1;
    try {
      const reply = await fetch(url, { ...options, headers: { ...options.headers, 'x-phone': this.phone } });
      return new Response(await reply.arrayBuffer(), { status: reply.status, headers: reply.headers });
    } finally {
      this.waiting -= 1;
    }
  }

  /** Asks the simulator about the phone's surroundings. Never answers once the simulator has been closed. */
  async askSurroundings<Told>(path: string, body: object = {}): Promise<Told> {
    const headers = { 'content-type': 'application/json' };
    const asked = this.fetch(`${this.simulator}/phone/${path}`, {
      method: 'POST',
      headers,
      body: JSON.stringify(body),
    });
    const reply = await asked.catch(() => new Promise<never>(() => {}));
    return (await reply.json()) as Told;
  }

  /** Sends an HTTP request as the phone's network stack does, with the cookies that it keeps. */
  async exchange(request: Request): Promise<Reply> {
    const refusal = refusalOf(request);
    if (refusal) this.fail(`${refusal}: ${request.url}`);
    const { method, url, data } = request;
    const address = new URL(url);
    const { hostname, host, port, pathname, search, origin } = address;
    const jar = this.cookies.get(host) ?? new Map<string, string>();
    this.cookies.set(host, jar);
    const isDevice = isPrivateAddress(hostname) && origin !== this.simulator;
    const target = isDevice ? `${this.simulator}/lan/${hostname}/${port || 80}${pathname}${search}` : url;
    const cookie = [...jar].map(([name, value]) => `${name}=${value}`).join('; ');
    const body = method === 'GET' || method === 'HEAD' ? undefined : bodyOf(data);
    const reply = await this.fetch(target, { method, headers: { ...request.headers, 'x-cookie': cookie }, body });

    const headers: Headers = {};
    // The simulator puts `x-` in front of headers that browsers hide.
    reply.headers.forEach((value, name) => {
      headers[name.replace(/^x-(set-cookie|www-authenticate)$/, '$1')] = value;
    });
    for (const cookieText of separate(headers['set-cookie'] ?? '')) {
      const [, name, value] = /^\s*([^=;]+)=([^;]*)/.exec(cookieText) ?? [];
      if (name) jar.set(name, value ?? '');
    }
    return { status: reply.status, url, headers, body: Buffer.from(await reply.arrayBuffer()) };
  }
}
