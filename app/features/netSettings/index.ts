export { flowFormOf, lineOfBand } from './gateway/flowForm';
export { saveGateway } from './gateway/gatewayConfig';
export { openLines } from './gateway/openLines';
export { SaveFoot } from './gateway/SaveFoot';
export { changeWifis, inWifiTurn, readWifi } from './wifi/changeWifis';
