import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { configure, settings } from '#/core/settings';

type CaughtRequest = { path: string; body: Record<string, unknown> };

/**
 * A test device that sends `answers` in turn and repeats the last one. A record is sent as JSON, a text as it is, a
 * number is an HTTP status, and null breaks the connection off.
 */
export const useOddDevice = () => {
  const device = { url: '', requests: [] as CaughtRequest[], answers: [] as (object | string | number | null)[] };
  const server = createServer(async (request, response) => {
    let text = '';
    for await (const part of request) text += part;
    device.requests.push({ path: request.url ?? '', body: JSON.parse(text) });
    const answer = device.answers.length > 1 ? device.answers.shift() : device.answers[0];
    if (answer === null || answer === undefined) return response.destroy();
    if (typeof answer === 'number') response.statusCode = answer;
    else response.write(typeof answer === 'string' ? answer : JSON.stringify(answer));
    response.end();
  });
  beforeAll(async () => {
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
    device.url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    configure({ endpoints: { ...settings.endpoints, kestro: device.url, room: device.url } });
  });
  beforeEach(() => {
    device.requests = [];
    jest.spyOn(console, 'log').mockImplementation(() => {});
  });
  afterAll(() => {
    server.closeAllConnections();
    server.close();
  });
  return device;
};
