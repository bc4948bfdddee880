import type { WechatShareMessage } from '#/components/share/shareToWechat';
import { downloadFile, downloadPath } from '#/components/web/downloads';
import { formatDateTime } from '#/core/helpers/format';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { files } from '#/platform/files';
import { isWebAddress } from '#/services/cloud/cloudAddress';
import type { SchemeResult } from '../making/schemeRecords';
import { track } from '../making/track';
import { quoteText } from './quoteTexts';

// The messages with which a customer gets a quote.

const titleOf = ({ projectName }: SchemeResult) => projectName || quoteText('plan');

/** The quote as a web page. */
export const pageMessage = (quote: SchemeResult): WechatShareMessage => ({
  title: titleOf(quote),
  description: I18n.t('makeSchemes.shareSceneTips'),
  type: 'news',
  webpageUrl: quote.shareUrl,
});

/** The quote as a link to its file in the cloud. */
export const linkMessage = (quote: SchemeResult): WechatShareMessage => {
  const { projectName = '', xlsShareUrl = '' } = quote;
  const day = formatDateTime(new Date(), 'yyyyMMdd');
  const number = Math.floor(Math.random() * 1e6);
  return {
    title: `${titleOf(quote)}_${day}_${number}.${xlsShareUrl.split('.').at(-1)}`,
    description: I18n.t('MakeSchemesIntl.shareMsg', { name: projectName }),
    type: 'news',
    webpageUrl: xlsShareUrl,
  };
};

/** An .xlsx file is a ZIP archive. */
const ZIP_BEGINNING_BASE64 = 'UEs';

/** Downloads the quote as a spreadsheet, and returns the message that sends it to the customer. */
export const fetchSpreadsheet = async (quote: SchemeResult, withFormulas: boolean): Promise<WechatShareMessage> => {
  const { xlsShareUrl } = quote;
  const fail = (message: string) => {
    track(eventRecords.evExportScheme, 'Failed');
    return new Error(message);
  };
  if (!isWebAddress(xlsShareUrl)) throw fail(quoteText('noDocument'));
  const filePath = downloadPath(`${titleOf(quote)}_${formatDateTime(new Date(), 'yyyyMMdd_hhmmss')}.xlsx`);
  const { success, msg } = await downloadFile(`${xlsShareUrl}?enableFormula=${withFormulas}`, filePath);
  if (!success) throw fail(I18n.t('makeSchemes.downloadError', { code: msg }));
  // If the quote is missing, the cloud sends a web page.
  if (!(await files.readBase64(filePath, 0, 3)).startsWith(ZIP_BEGINNING_BASE64)) {
    await files.remove(filePath);
    throw fail(quoteText('noDocument'));
  }
  track(eventRecords.evExportScheme, 'Success');
  return {
    title: filePath.split('/').at(-1),
    description: I18n.t('makeSchemes.solutionDetail'),
    type: 'file',
    filePath,
  };
};
