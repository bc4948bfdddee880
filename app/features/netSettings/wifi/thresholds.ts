import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  getGroupTemplateConf,
  getGroupTemplatesInfo,
  setGroupRadioConfig,
  type TemplateRadio,
} from '#/services/cloud/configTemplates';

/** The settings that the network's access points take from its template. */
export const readRadios = async (network: NetworkRecord) => {
  const { tempList } = await atCloud(network, getGroupTemplatesInfo);
  const templateId = Number(tempList?.[0]?.id);
  if (!templateId) throw new Error(I18n.t('common.unknownError'));
  const { radioList } = await atCloud(network, () => getGroupTemplateConf(templateId));
  return { templateId, radios: radioList ?? [] };
};

/** In dBm, or 0 if no client is disconnected. The cloud stores it with or without a minus. */
export const thresholdOf = (radios: TemplateRadio[], radioId: number) =>
  -Math.abs(Number(radios.find((radio) => radio.radioId === radioId)?.kickstaRssilow) || 0);

/** Sets the signal below which clients are disconnected. `newThresholds`: in dBm, by `radioId`. */
export const saveThresholds = async (network: NetworkRecord, newThresholds: Record<number, number>) => {
  const { templateId, radios } = await readRadios(network);
  for (const [id, kickstaRssilow] of Object.entries(newThresholds)) {
    const radioId = Number(id);
    const radio = radios.find((otherRadio) => otherRadio.radioId === radioId) ?? { radioId };
    await changeAtCloud(
      network,
      () => setGroupRadioConfig(templateId, { ...radio, kickstaRssilow }),
      async () => thresholdOf((await readRadios(network)).radios, radioId) === kickstaRssilow,
    );
  }
};
