import { encodeValue, ofUser, route, type Value } from './route';

export const customizeQrCode = {
  customizeQr: ofUser('/market/qr/upload'),
  addSourceRecordUrl: ofUser('/market/qr/add'),
  updateSourceConf: ofUser('/market/qr/picture'),
  updateRecondConf: ofUser('/market/qr/update'),
  deleteCustomizeQr: ofUser('/market/qr/delete', 'id'),
  deleteSourceConf: ofUser('/market/qr/source/delete', 'id'),
  getQrSource: ofUser('/market/qr', 'materialTag', 'materialType'),
  /** Service routes for the cloud's proxy. */
  setScanWifiConf: () => '/service/api/qrcode/wifi?access_token=',
  getScanWifiConf: (groupId: Value) => route`/service/api/qrcode/wifi?group_id=${groupId}&access_token=`,
  /** `text` is already percent-encoded. */
  generateQrCode: (text: string, width: Value, height: Value) =>
    `/service/api/qrcode/picture?text=${encodeValue(text).replace(/%25(?=[0-9A-F]{2})/gi, '%')}` +
    route`&width=${width}&height=${height}&access_token=`,
};
