import { dotted, lanOfNetwork, networkOf } from '../cloudWorld';
import { route } from '../routes';

/** The cameras that the cloud recognised by their traffic. */
route('GET', '/service/api/itmgt/terminal/ipc', ({ world, ...ask }) => {
  const lan = lanOfNetwork(world, networkOf({ world, ...ask }, ask.query.groupId).lnid);
  return {
    list: world.clients
      .filter(({ lanId, kind }) => lanId === lan?.id && kind === 'camera')
      .map((camera) => ({
        ipcMac: dotted(camera.mac),
        ipcName: camera.name,
        ipcAliasName: '',
        portStatus: camera.online ? 'Up' : 'Down',
        sn: camera.parentSn,
        port: camera.parentPort,
        portId: camera.parentPort,
      })),
  };
});
