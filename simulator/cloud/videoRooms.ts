/*
 * Keeps video rooms as a record from id to status text in the world's documents. A new room waits
 * until a timer accepts it, and phones poll the status or set it themselves.
 */
import { Refusal, route, type SimulatedCloudRequest } from '../routes';

const ACCEPT_DELAY_MS = 15000;

const roomsOf = ({ world }: SimulatedCloudRequest): Record<string, string> => {
  world.documents.videos ??= {};
  return world.documents.videos;
};

route('POST', '/ovraapp/video/create', (request) => {
  const rooms = roomsOf(request);
  const id = `${request.world.nextId()}`;
  rooms[id] = 'WAITING';
  // Only a room still waiting is accepted: a status set after 5 seconds survives the timer at 15.
  request.world.clock.after(ACCEPT_DELAY_MS, () => {
    if (rooms[id] === 'WAITING') rooms[id] = 'ACCEPT';
  });
  return { id };
});

route('GET', '/ovraapp/video/:videoId', (request) => {
  const status = roomsOf(request)[`${request.params.videoId}`];
  if (!status) throw new Refusal(5, 'The room does not exist');
  return { status };
});

route('POST', '/ovraapp/video/:videoId/status', (request) => {
  roomsOf(request)[`${request.params.videoId}`] = `${request.body.status}`;
  return {};
});
