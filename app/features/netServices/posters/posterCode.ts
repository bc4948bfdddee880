import { textToBase64 } from '#/core/base64';
import { Urls } from '#/core/constants/Urls';
import { materialTagOf } from '#/model/settings/posterMaterials';
import { passwordOf } from '#/model/settings/ssidSigns';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { generateQrCode } from '#/services/cloud/qrMaterials';
import type { Ssid } from '#/services/device/wireless';

type Group = Pick<NetworkRecord, 'nimboGroupId'>;

/** Encodes only what would end or change a value: the page expects the rest as it is. */
const escapeValue = (value: string) => value.replace(/[%&#+ ]/g, encodeURIComponent);

/**
 * Returns the text of a poster's code: the page by which guests join the Wi-Fi. It contains the password: never log it.
 */
export const ScanConnectQrText = (ssid: Ssid, network: Group): string => {
  const password = textToBase64(passwordOf(ssid));
  const values = `ssid=${escapeValue(ssid.ssidName)}&password=${escapeValue(password)}`;
  return `${Urls.nimboWeb}/qvm?${values}&materialTag=${materialTagOf(network, ssid)}`;
};

/** Has the cloud draw the code. */
export const drawPosterCode = async (text: string) => {
  const reply = await generateQrCode(encodeURIComponent(text), 200, 200);
  if (!reply.success) throw new Error(reply.msg);
  return { uri: `data:image/png;base64,${reply.baseUrl}` };
};
