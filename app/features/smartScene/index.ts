export { NetSceneSmart } from './area/NetSceneSmart';
export { VlanIpRangeInput } from './area/VlanIpRangeInput';
export { visitorWifi } from './area/visitorWifi';
