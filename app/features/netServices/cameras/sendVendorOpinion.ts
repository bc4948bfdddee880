import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import type { Feedback } from '#/core/telemetry/sysLog';
import { nimboPostIntl } from '#/services/cloud/transport';

export const MAX_OPINION_LENGTH = 64;

/** Tells us which maker of recorders is missing. Ignores failures. */
export const sendVendorOpinion = (text: string): void => {
  if (!text || text.length > MAX_OPINION_LENGTH) return;
  const { staId: phoneMac, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  const body: Feedback = {
    phoneMac,
    contact: '',
    text,
    imgidList: [],
    account: nimboAuth?.account,
    source: 'appNVRVendor',
  };
  nimboPostIntl(Urls.nimboPath.feedback, body).catch(() => {});
};
