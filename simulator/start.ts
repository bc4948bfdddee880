/// <reference types="node" />
import http from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { join } from 'node:path';
import { Clock } from './clock';
import { answer, type Web } from './server';
import { fillWorld, type SiteName } from './site';
import { passSocketOn } from './web';
import { emptyWorld, type World } from './world';

export type SimulatorOptions = {
  /** 0, the default, takes any free port. */
  port?: number;
  /** How many times faster than the wall's the world's clock runs. */
  speed?: number;
  /** The starting world: "standard", "large" for a list of many networks, "wide" for a large network, "kuma" for access points that the cloud optimises, "twoLines" for a gateway with two Internet lines, "bridges" for wireless bridges of every kind, or "empty". */
  site?: SiteName;
  /** For "large": how many networks. */
  networks?: number;
  /** What the page is when its address does not say. */
  edition?: string;
  /** The web build. */
  folder?: string;
  /** Address of the bundler, which then takes the place of the web build. */
  devServer?: string;
  deviceKey?: string;
  /** Other than 0: devices write their replies in ways of their own. The variable `REPLY_SEED` is the default. */
  replySeed?: number;
};

export type Simulator = { url: string; world: World; close(): Promise<void> };

export const startSimulator = async (options: SimulatorOptions = {}): Promise<Simulator> => {
  const clock = new Clock(options.speed);
  const world = emptyWorld(clock);
  if (options.deviceKey) world.deviceKey = options.deviceKey;
  world.replySeed = options.replySeed ?? Number(process.env.REPLY_SEED ?? 0);
  fillWorld(world, options.site ?? 'standard', options.networks);
  const web: Web = {
    edition: options.edition ?? 'intl',
    folder: options.folder ?? join(__dirname, '..', 'dist'),
    devServer: options.devServer ?? '',
  };
  // On a busy machine a connection stays idle for long, and would close under the next request.
  const server = http.createServer({ keepAliveTimeout: 0 }, (request, response) => {
    answer(world, web, request, response).catch(() => response.destroy());
  });
  server.on('upgrade', (request, socket, head) => {
    if (web.devServer) passSocketOn(web.devServer, request, socket as Socket, head);
    else socket.destroy();
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(options.port ?? 0, resolve);
  });
  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    world,
    close: () =>
      new Promise((resolve) => {
        clock.close();
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
};
