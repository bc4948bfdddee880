import { geBridgetEmitter, listBridgeItem, loadBridgeProjects } from './projects/bridgeProjects';
import { nbDbdeleteProject, nbDbGetDeviceNumberByProject } from './projects/nbDb';

export { openBridgeProjects } from './projects/takeOver';

/** What the list of projects needs for projects of older bridges. */
export const olderBridgeProjects = {
  load: loadBridgeProjects,
  list: listBridgeItem,
  addListener: (event: 'change', listener: () => void) => geBridgetEmitter().addListener(event, listener),
  nbDbdeleteProject,
  nbDbGetDeviceNumberByProject,
};
