export { connectLegacyBridges } from './projects/legacyBridges';
export { openProject } from './projects/openProject';
export { TabOptions, tabScreen } from './TabOptions';
