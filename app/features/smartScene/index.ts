export { NetSceneSmart } from './area/NetSceneSmart';
export { VlanIpRangeInput } from './area/VlanIpRangeInput';
