export { AcPortPanel } from './AcPortPanel';
export { DevDetailMeshLink } from './DevDetailMeshLink';
export { DevDetailPanel, type ShownSlot } from './DevDetailPanel';
export { DevDetailPortList } from './DevDetailPortList';
export { DevDetailRadio } from './DevDetailRadio';
export { DevDetailSlotPanel } from './DevDetailSlotPanel';
export { DevDetailSlotPortList } from './DevDetailSlotPortList';
export { SwitchPortPanel } from './SwitchPortPanel';
