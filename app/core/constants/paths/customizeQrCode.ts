import { encodeValue, type RouteValue, route } from './route';

type Value = RouteValue;

const ofUser = (path: string) => (userFlag: Value, key: Value) => path + route`?userFlag=${userFlag}&accessKey=${key}`;

const ofRecord = (path: string) => (userFlag: Value, key: Value, id: Value) =>
  path + route`?userFlag=${userFlag}&accessKey=${key}&id=${id}`;

export const customizeQrCode = {
  customizeQr: ofUser('/market/qr/upload'),
  addSourceRecordUrl: ofUser('/market/qr/add'),
  updateSourceConf: ofUser('/market/qr/picture'),
  updateRecondConf: ofUser('/market/qr/update'),
  deleteCustomizeQr: ofRecord('/market/qr/delete'),
  deleteSourceConf: ofRecord('/market/qr/source/delete'),
  getQrSource: (userFlag: Value, key: Value, materialTag: Value, materialType: Value) =>
    route`/market/qr?userFlag=${userFlag}&accessKey=${key}&materialTag=${materialTag}&materialType=${materialType}`,
  /** Service routes for the cloud's proxy. */
  setScanWifiConf: () => '/service/api/qrcode/wifi?access_token=',
  getScanWifiConf: (groupId: Value) => route`/service/api/qrcode/wifi?group_id=${groupId}&access_token=`,
  /** Callers hand the text over percent-encoded. */
  generateQrCode: (text: string, width: Value, height: Value) =>
    `/service/api/qrcode/picture?text=${encodeValue(text).replace(/%25(?=[0-9A-F]{2})/gi, '%')}` +
    route`&width=${width}&height=${height}&access_token=`,
};
