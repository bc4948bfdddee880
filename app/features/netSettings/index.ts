export { flowFormOf, lineOfBand } from './gateway/flowForm';
export { saveGateway } from './gateway/gatewayConfig';
export { SaveFoot } from './gateway/SaveFoot';
export { readWifi, saveWifi } from './wifi/saveWifi';
