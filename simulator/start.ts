/// <reference types="node" />
import http from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { join } from 'node:path';
import { Clock } from './clock';
import { answerRequest, type Web } from './server';
import { fillWorld, type SiteName } from './site';
import { passSocketOn } from './web';
import { makeEmptyWorld, type World } from './world';

export type SimulatorOptions = {
  /** 0, the default, takes any free port. */
  port?: number;
  /** How many times faster than real time the world's clock runs. */
  speed?: number;
  /** What the world begins with; README.md describes the sites. */
  site?: SiteName;
  /** How many networks the site "large" has. */
  networks?: number;
  /** The edition of a page whose address names none. */
  edition?: string;
  /** The folder of the web build. */
  folder?: string;
  /** The address of the bundler, if it is to serve the application in place of the web build. */
  devServer?: string;
  deviceKey?: string;
  /** If not 0, each device writes its replies in a way of its own. The default is the variable `REPLY_SEED`. */
  replySeed?: number;
};

export type Simulator = { url: string; world: World; close(): Promise<void> };

/** Starts the simulated cloud, devices and phone on a port of this computer, with a new world. `close` ends it. */
export const startSimulator = async (options: SimulatorOptions = {}): Promise<Simulator> => {
  const clock = new Clock(options.speed);
  const world = makeEmptyWorld(clock);
  if (options.deviceKey) world.deviceKey = options.deviceKey;
  world.replySeed = options.replySeed ?? Number(process.env.REPLY_SEED ?? 0);
  fillWorld(world, options.site ?? 'standard', options.networks);
  const web: Web = {
    edition: options.edition ?? 'intl',
    folder: options.folder ?? join(__dirname, '..', 'dist'),
    devServer: options.devServer ?? '',
  };
  // On a busy machine a connection may be idle for long. With a timeout it could close during the next request.
  const server = http.createServer({ keepAliveTimeout: 0 }, (request, response) => {
    answerRequest(world, web, request, response).catch(() => response.destroy());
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
