import { encodeValue, route, userRoute, type Value } from './route';

export const customizeQrCode = {
  customizeQr: userRoute('/market/qr/upload'),
  addSourceRecordUrl: userRoute('/market/qr/add'),
  updateSourceConf: userRoute('/market/qr/picture'),
  updateRecondConf: userRoute('/market/qr/update'),
  deleteCustomizeQr: userRoute('/market/qr/delete', 'id'),
  deleteSourceConf: userRoute('/market/qr/source/delete', 'id'),
  getQrSource: userRoute('/market/qr', 'materialTag', 'materialType'),
  /** Service routes for the cloud's proxy. */
  setScanWifiConf: () => '/service/api/qrcode/wifi?access_token=',
  getScanWifiConf: (groupId: Value) => route`/service/api/qrcode/wifi?group_id=${groupId}&access_token=`,
  /** `text` is already percent-encoded. */
  generateQrCode: (text: string, width: Value, height: Value) =>
    `/service/api/qrcode/picture?text=${encodeValue(text).replace(/%25(?=[0-9A-F]{2})/gi, '%')}` +
    route`&width=${width}&height=${height}&access_token=`,
};
