import { textToBase64 } from '#/core/base64';
import { Urls } from '#/core/constants/Urls';
import { materialTagOf } from '#/model/settings/posterMaterials';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { generateQrCode } from '#/services/cloud/qrMaterials';
import type { Ssid } from '#/services/device/wireless';

type Group = Pick<NetworkRecord, 'nimboGroupId'>;

/** The page reads its values as they stand: only what would end or change one is encoded. */
const readable = (value: string) => value.replace(/[%&#+ ]/g, encodeURIComponent);

/** What the code on a poster says: the page on which a guest gets into the Wi-Fi. It holds the password: never log it. */
export const ScanConnectQrText = (ssid: Ssid, network: Group): string => {
  const password = textToBase64(ssid.password ?? '');
  const values = `ssid=${readable(ssid.ssidName)}&password=${readable(password)}`;
  return `${Urls.nimboWeb}/qvm?${values}&materialTag=${materialTagOf(network, ssid)}`;
};

/** The code as a picture to show. */
export const drawPosterCode = async (text: string) => {
  const drawn = await generateQrCode(encodeURIComponent(text), 200, 200);
  if (!drawn.success) throw new Error(drawn.msg);
  return { uri: `data:image/png;base64,${drawn.baseUrl}` };
};
