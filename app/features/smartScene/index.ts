export { NetSceneSmart } from './area/NetSceneSmart';
export { removeWifi } from './area/saveWifi';
export { visitorWifi } from './area/visitorWifi';
