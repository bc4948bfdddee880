import type { World } from '../world';

const CAMERA_WATTS = 4.8;

/** Powers the cameras of a place by their ports. One becomes a recorder, and one has frozen. */
export const addRecorder = (world: World, lanId: string) => {
  const cameras = world.clients.filter((client) => client.lanId === lanId && client.kind === 'camera');
  const frozenCamera = cameras.find(({ name }) => name === 'Entrance camera');
  const recorder = cameras.findLast((camera) => camera !== frozenCamera);
  for (const camera of cameras) {
    const port = world.devices
      .find(({ serialNumber }) => serialNumber === camera.parentSn)
      ?.ports.find(({ name }) => name === camera.parentPort);
    if (port) Object.assign(port, { power: camera === recorder ? 0 : CAMERA_WATTS, up: camera !== frozenCamera });
  }
  if (recorder) Object.assign(recorder, { kind: 'nvr', name: 'Recorder' });
  if (frozenCamera) frozenCamera.online = false;
};
