import { textToBase64 } from '#/core/base64';
import { Urls } from '#/core/constants/Urls';
import { materialTagOf } from '#/model/settings/posterMaterials';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { generateQrCode } from '#/services/cloud/qrMaterials';
import type { Ssid } from '#/services/device/wireless';

type Group = Pick<NetworkRecord, 'nimboGroupId'>;

/** Encodes only what would end or change a value: the page expects the rest as it is. */
const readable = (value: string) => value.replace(/[%&#+ ]/g, encodeURIComponent);

/** Returns the text of a poster's code: the page by which guests join the Wi-Fi. It contains the password: never log it. */
export const ScanConnectQrText = (ssid: Ssid, network: Group): string => {
  const password = textToBase64(ssid.password ?? '');
  const values = `ssid=${readable(ssid.ssidName)}&password=${readable(password)}`;
  return `${Urls.nimboWeb}/qvm?${values}&materialTag=${materialTagOf(network, ssid)}`;
};

/** Has the cloud draw the code. */
export const drawPosterCode = async (text: string) => {
  const drawn = await generateQrCode(encodeURIComponent(text), 200, 200);
  if (!drawn.success) throw new Error(drawn.msg);
  return { uri: `data:image/png;base64,${drawn.baseUrl}` };
};
