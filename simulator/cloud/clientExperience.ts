/*
 * Computes a day's curve of client quality from the present number of clients, in steps of half an
 * hour, without storing anything.
 */
import { networkOf } from '../cloudWorld';
import { route } from '../routes';
import { clientsOfNetwork } from './clients';

const INTERVAL_MS = 30 * 60000;

/**
 * The quality of the clients' connections on one day. In the evening there are more clients, and some have a bad one.
 */
route('POST', '/networks/experience', (request) => {
  const { groupId, collectTimeStart, collectTimeEnd, radioType } = request.body;
  // Band 0 gets 30 percent of the clients, band 1 gets 70, and any other value means all.
  const onBand = { 0: 0.3, 1: 0.7 }[radioType as number] ?? 1;
  const count = clientsOfNetwork(request.world, networkOf(request, groupId)).length * onBand;
  // Stops at the present, so a day that is not over has no future points.
  const end = Math.min(collectTimeEnd, request.world.clock.now());
  const data = [];
  for (let time = collectTimeStart; time <= end; time += INTERVAL_MS) {
    // A bell curve that peaks at 1, 20 hours after the start. With 20 clients that point has 3
    // bad, 5 fine and 2 inactive ones, leaving 10 for video, and a score of 67.
    const evening = Math.exp(-(((time - collectTimeStart) / 3600000 - 20) ** 2) / 20);
    const clientCount = Math.round(count * (0.3 + 0.7 * evening));
    const badCount = Math.round(clientCount * 0.15 * evening);
    const fineCount = Math.round(clientCount * 0.25);
    const notActiveCount = Math.round(clientCount * 0.1);
    const videoCount = clientCount - badCount - fineCount - notActiveCount;
    data.push({ storageTimestamp: time, videoCount, fineCount, badCount, notActiveCount, score: 97 - 30 * evening });
  }
  return { data };
});
