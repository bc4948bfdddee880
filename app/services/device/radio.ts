import { I18n } from '#/core/text/I18n';
import { textOf, withMessage } from './DeviceError';
import type { Host, Sid } from './deviceCommand';
import { ownDocument } from './ownDocument';
import { type Stamps, stamp } from './stamp';
import type { Radio } from './wireless';

/** A device's own radios. */
type RadioDocument = Stamps & { radioList?: Radio[] };

/** New values for the 2.4G radio and, with the ending "5g", for the 5G radio. */
export type RadioSettings = {
  radioIndex?: string;
  type?: string;
  channel?: string;
  txpower?: string;
  radioIndex5g?: string;
  type5g?: string;
  channel5g?: string;
  txpower5g?: string;
};

export const radios = ownDocument<RadioDocument>('radio');

type RadioValues = Partial<Pick<Radio, 'radioIndex' | 'type' | 'channel' | 'txpower'>>;

/** Returns the values for the 2.4G radio and for the 5G radio. */
export const byBand = (settings: RadioSettings): [low: RadioValues, high: RadioValues] => {
  const { radioIndex, type, channel, txpower, radioIndex5g, type5g, channel5g, txpower5g } = settings;
  return [
    { radioIndex, type, channel, txpower },
    { radioIndex: radioIndex5g, type: type5g, channel: channel5g, txpower: txpower5g },
  ];
};

/** Changes those values of the radio that aren't empty. The others stay. */
export const tune = (radio: Radio | undefined, values: RadioValues) => {
  if (radio) Object.assign(radio, Object.fromEntries(Object.entries(values).filter(([, value]) => value)));
};

export const kestroDevRadioGet = (host: Host, sid: Sid, _unused?: unknown, slow?: boolean) =>
  radios.read({ host, sid, slow });

/**
 * Changes channel and power of a device's radios, for each band. Returns false if the device has no radios. `slow`:
 * allows more time for the answer.
 */
export const kestroDevRadioSet = async (
  host: Host,
  sid: Sid,
  settings: RadioSettings,
  _unused?: unknown,
  slow?: boolean,
) => {
  const session = { host, sid, slow };
  const document = await radios.read(session).catch((error) => {
    throw withMessage(I18n.t('utils.invalidOperateNowTip', { reasonEn: textOf(error) }), error);
  });
  if (!document.radioList) return false;
  for (const radio of document.radioList) {
    const values = byBand(settings).find(({ type }) => type === radio.type);
    // Several radios may share a band: each keeps its own number.
    const radioIndex = radio.radioIndex || values?.radioIndex;
    if (values?.channel || values?.txpower) tune(radio, { ...values, radioIndex });
  }
  return radios.write(session, stamp(document));
};
