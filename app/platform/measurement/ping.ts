import TcpSocket from 'react-native-tcp-socket';
import { isPrivateAddress } from '#/core/privateAddress';
import { onceAllowed } from '../onceAllowed';
import { overInternet, overWifi } from '../wifi/overWifi';
import type { PingResult } from './types';

const CONNECT_TIMEOUT_MS = 2000;

/**
 * Returns the milliseconds until a host answers at a port, or undefined if it doesn't. Applications can't send echo
 * requests, so this opens a connection. A refused connection is an answer, too.
 */
const connectDelay = (host: string, port: number) =>
  new Promise<number | undefined>((resolve) => {
    const startedAt = Date.now();
    const end = (isAnswered: boolean) => {
      clearTimeout(timer);
      resolve(isAnswered ? Date.now() - startedAt : undefined);
    };
    // The library may never report anything. Destroying a socket before that would end the application.
    const timer = setTimeout(end, CONNECT_TIMEOUT_MS + 500, false);
    const socket = new TcpSocket.Socket();
    socket.on('connect', () => {
      end(true);
      socket.destroy();
    });
    socket.on('error', (error) => end(/refused/i.test(`${error}`)));
    socket.connect({ host, port, connectTimeout: CONNECT_TIMEOUT_MS });
  });

/** The port at which each address has answered. */
const answeringPorts = new Map<string, number>();
/** How many packets each address has been sent. As long as no port has answered, they try the ports in turn. */
const packetsSent = new Map<string, number>();

/**
 * Returns the milliseconds that an address takes to answer, or undefined if it doesn't. Tries one port at each call,
 * and stays with one that has answered.
 */
const sendPacket = async (address: string) => {
  const isOnSite = isPrivateAddress(address);
  // At port 80, many gateways without Internet answer in place of any host.
  const ports = isOnSite ? [80, 443] : [443, 53];
  const packetCount = packetsSent.get(address) ?? 0;
  packetsSent.set(address, packetCount + 1);
  const port = answeringPorts.get(address) ?? ports[packetCount % ports.length] ?? 443;
  const sendOnSite = async () => {
    const delay = await overWifi(() => connectDelay(address, port));
    if (delay === undefined) throw new Error('nobody answers');
    return delay;
  };
  const delay = await (isOnSite
    ? onceAllowed(sendOnSite).catch(() => undefined)
    : overInternet(() => connectDelay(address, port)));
  if (delay !== undefined) answeringPorts.set(address, port);
  else if (answeringPorts.get(address) === port) answeringPorts.delete(address);
  return delay;
};

/** Sends packets at an interval, in seconds. Returns how many were lost, and the average delay of the others. */
export const ping = async (address: string, count: number, interval: number): Promise<PingResult> => {
  const sendLater = async (index: number) => {
    await new Promise((resolve) => setTimeout(resolve, index * interval * 1000));
    return sendPacket(address).catch((error) => console.log('ping', address, `${error}`));
  };
  const answers = address ? await Promise.all(Array.from({ length: count }, (_, index) => sendLater(index))) : [];
  const delays = answers.filter((delay) => typeof delay === 'number');
  if (!delays.length) return { address, pingOk: false, lossRate: 100, delay: -1 };
  return {
    address,
    pingOk: true,
    lossRate: Math.round((1 - delays.length / answers.length) * 100),
    delay: Math.round(delays.reduce((sum, delay) => sum + delay, 0) / delays.length),
  };
};
