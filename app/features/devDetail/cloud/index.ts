// Parts of the pages that show a device from the cloud's data.
export { type BasicField, BasicInfoBlock } from './blocks/BasicInfoBlock';
export { ClientCountBlock } from './blocks/ClientCountBlock';
export { CloudDeviceFrame } from './blocks/CloudDeviceFrame';
export { ConnectivityTimeline } from './blocks/ConnectivityTimeline';
export { DeviceHeader } from './blocks/DeviceHeader';
export { DeviceLogBlock } from './blocks/DeviceLogBlock';
export { DeviceTrafficChart } from './blocks/DeviceTrafficChart';
export { LastKnown } from './blocks/LastKnown';
export { PortStatusBlock } from './blocks/PortStatusBlock';
export { SystemStatusBlock } from './blocks/SystemStatusBlock';
