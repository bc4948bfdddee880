import { downloadPath, REPORTS_FOLDER } from '#/components/web/downloads';
import { Canceled } from '#/core/changes/Canceled';
import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { getDiagnosisNetworkLastState } from '#/features/diagnostics';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { files } from '#/platform/files';
import type { CloudResult, GroupId } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { commonGet } from '#/services/cloud/transport';
import { generateDeliveryPdf, getDeliveryTitleInfo, refreshDelivery } from './reportCalls';

export type DeliveryReport = {
  id: string | number;
  title: string;
  /** The file on the phone. */
  path: string;
  /** Opens it in a browser, without a login. */
  url: string;
};

type Id = DeliveryReport['id'];

/** The cloud's own codes for some languages. */
const languages: Record<string, string> = { vi: 'vn', zh: 'cn' };

const hostOfReports = () => {
  if (!Constant.isIntlVersion()) return Urls.nimbo.replace(/\/cx(?=\/|$)/, '');
  const hosts: Record<string, string> = { AS: Urls.nimboAS, EU: Urls.nimboEU, RU: Urls.nimboRU };
  return hosts[store.getState().app.nimboAuth?.continent ?? ''] ?? Urls.nimboRealserver;
};

/** Returns the report's address. Its key opens only documents; the login's key never gets into it. */
const addressOf = async (groupId: GroupId, id: Id) => {
  const key = encodeURIComponent(store.getState().app.nimboAuth?.key ?? '');
  const { token } = await commonGet(Urls.nimbo, `/?notMe=${key}`, {}, undefined, false);
  if (!token) throw new Error(I18n.t('deliveryReport.downloadReportFail'));
  const query = new URLSearchParams({ access_token: token, pdfid: `${id}`, groupId: `${groupId}` });
  return `${hostOfReports()}/service/api/delivery/exportPdf?${query}`;
};

/** "%PDF-". */
const PDF_BEGINNING_BASE64 = 'JVBERi0=';

/**
 * Downloads a report. Deletes the file if it is no PDF: the cloud may send a page with an error. Each project has its
 * own folder, so that reports of the same title don't get to other customers.
 */
const download = async (url: string, title: string, groupId: GroupId, signal?: AbortSignal) => {
  const path = downloadPath(`${title.replace(/[\\/]/g, '_')}.pdf`, `${REPORTS_FOLDER}/${groupId}`);
  try {
    const job = files.download({ url, path, readTimeout: 30000 });
    signal?.addEventListener('abort', job.stop);
    const { statusCode } = await job.done;
    if (statusCode === 200 && (await files.readBase64(path, 0, 5)) === PDF_BEGINNING_BASE64) return path;
    console.warn('the report did not come', statusCode);
  } catch (error) {
    console.warn('the report did not come', error);
  }
  await files.remove(path).catch((error) => console.warn('a part of a report stayed behind', error));
  throw new Error(I18n.t('deliveryReport.downloadReportFail'));
};

/** Tells the usage statistics how long it took to create the network, which ends with its first report. */
const trackCreationTime = async (network: NetworkRecord) => {
  const { ovraCreateNetworkTime, hasReadDeliverReport } = network;
  if (typeof ovraCreateNetworkTime !== 'number' || hasReadDeliverReport) return;
  const seconds = (Date.now() - ovraCreateNetworkTime) / 1000;
  trackEvent(eventRecords.evCreateNetworkProcessFinished, seconds, { network });
  await keepOnRecord(network, { hasReadDeliverReport: true }, true);
};

/**
 * Has the cloud make a report on the network's current state, and downloads it as a PDF file. Throws if `signal` is
 * aborted meanwhile, so that the file doesn't replace that of a newer report.
 */
export const makeReport = async (network: NetworkRecord, signal?: AbortSignal): Promise<DeliveryReport> => {
  const groupId = network.nimboGroupId;
  const runInTenant = <R>(request: () => Promise<CloudResult<R>>) => callInTenant(network, request);
  const titleInfo = await runInTenant(() => getDeliveryTitleInfo(groupId));
  const title = (titleInfo.success && titleInfo.reportTitle) || network.networkName || '';
  // The report also works without the current devices and without a diagnosis.
  await runInTenant(() => refreshDelivery({ groupId }));
  const diagnosis = await runInTenant(() => getDiagnosisNetworkLastState(groupId));

  const { language } = store.getState().app.nimboAuth ?? {};
  const answer = await runInTenant(() =>
    generateDeliveryPdf({
      groupId,
      source: 'app',
      diagnosisId: diagnosis.success && diagnosis.state === 'FINISH' ? diagnosis.networkDiagnosisId : undefined,
      language: language ? (languages[language] ?? language) : undefined,
    }),
  );
  const id = answer.success && answer.data;
  if (!id) throw new Error(answer.msg || I18n.t('deliveryReport.generateReportFail'));
  const url = await addressOf(groupId, id);
  if (signal?.aborted) throw new Canceled();
  const path = await download(url, title, groupId, signal);
  await trackCreationTime(network);
  return { id, title, path, url };
};
