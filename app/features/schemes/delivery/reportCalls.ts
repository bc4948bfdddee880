import { files } from '#/platform/files';
import {
  type CloudRequest,
  cloudCall,
  type GroupId,
  given,
  route,
  UPLOAD_TIMEOUT_MS,
} from '#/services/cloud/cloudCall';
import type {
  CatalogueCamera,
  CloudMonitorRow,
  DeliveryDeviceDetailRow,
  DeliveryDeviceOverviewRow,
  DeliveryPdfInfo,
  DeliveryTeamMember,
  DeliveryTitleInfo,
  ReportValues,
} from './records';

// Requests to the service that stores and makes delivery reports. Send them within the network's tenant.

const basePath = '/service/api/delivery';
const timeout = 8000;

type Id = string | number;
type OfGroup<T> = Omit<T, 'id'> & { groupId: GroupId };

const read = <R>(path: string, quiet = false): CloudRequest<R> => ({
  method: 'GET',
  route: `${basePath}${path}access_token=`,
  timeout,
  quiet,
});
const readList = <T>(path: string, quiet = false): CloudRequest<{ list: T[] }> => ({
  ...read(path, quiet),
  mayLack: ['list'],
});
const write = (method: 'POST' | 'PUT', path: string, data: unknown, quiet = false): CloudRequest => ({
  method,
  route: `${basePath}${path}access_token=`,
  data,
  timeout,
  quiet,
});
const remove = (path: string): CloudRequest => ({
  method: 'DELETE',
  route: `${basePath}${path}access_token=`,
  timeout,
});

/** Also returns the record's own fields, with their names in the cloud. */
export const getDeliveryTitleInfo = cloudCall(
  (groupId: GroupId) => read<{ data: DeliveryTitleInfo }>(route`/title/info?group_id=${groupId}&`),
  ({ code, data }) => ({
    success: code === 0 && !!data,
    reportTitle: data?.title,
    projectIntroduction: data?.introduction,
    deliveryTitleId: data?.id,
    ...data,
    deliveryTime: data?.deliveryTime || new Date(),
  }),
);

type SentTitle = Omit<DeliveryTitleInfo, 'id' | 'deliveryTime'> &
  Pick<ReportValues, 'deliveryTime'> & { groupId: GroupId; theme: string; containConfig: boolean };

export const updateDeliveryTitleInfo = cloudCall((groupId: GroupId, values: ReportValues) =>
  write('PUT', '/title/info?', {
    groupId,
    title: values.reportTitle,
    deliveryTime: values.deliveryTime,
    introduction: values.projectIntroduction,
    theme: 'BOKTA',
    containTeamInfo: values.showProjectTeam,
    containConfig: false,
    ignoreDiagnoseWarn: values.showSmartCheck,
    containTopoDetail: values.showPortUnAndDownLink,
    containCctv: values.showMonitorInfo,
  } satisfies SentTitle),
);

export const getDeliveryPdfInfo = cloudCall(
  () => read<{ data: DeliveryPdfInfo }>('/pdfinfo?'),
  ({ code, data }) => ({
    success: code === 0 && !!data,
    rightsReserved: data?.copyright || '',
    logo: data?.logo || '',
  }),
);

const sendPdfInfo = cloudCall((info: DeliveryPdfInfo) => ({
  ...write('POST', '/pdfinfo?', info, true),
  timeout: UPLOAD_TIMEOUT_MS,
  ...(info.logo && { wait: UPLOAD_TIMEOUT_MS }),
}));

/** Throws before sending anything if the picture can't be read. */
export const updateDeliveryPdfInfo = async (picture?: { path: string; mime: string }, copyright?: string) => {
  const logo = picture && `data:${picture.mime};base64,${await files.readBase64(picture.path)}`;
  return sendPdfInfo({ copyright, logo });
};

export const getDeliveryTeamInfo = cloudCall((groupId: GroupId) =>
  readList<DeliveryTeamMember>(route`/team/info?groupId=${groupId}&`),
);
export const setDeliveryTeamInfo = cloudCall((row: OfGroup<DeliveryTeamMember>) => write('POST', '/team/info?', row));
export const deleteDeliveryTeamInfo = cloudCall((groupId: GroupId, id: Id) =>
  remove(route`/team/info?groupId=${groupId}&id=${id}&`),
);

export const getDeliveryDeviceOverview = cloudCall((groupId: GroupId) =>
  readList<DeliveryDeviceOverviewRow>(route`/device/overview?group_id=${groupId}&`),
);
export const addDeliveryDeviceOverview = cloudCall((row: OfGroup<DeliveryDeviceOverviewRow>) =>
  write('POST', '/device/overview/add?', row),
);
export const deleteDeliveryDeviceOverview = cloudCall((groupId: GroupId, id: Id) =>
  remove(route`/device/overview/del?id=${id}&groupId=${groupId}&`),
);

// Not logged: these hold the passwords of devices.
export const getDeliveryDeviceDetails = cloudCall((groupId: GroupId) =>
  readList<DeliveryDeviceDetailRow>(route`/device/details?group_id=${groupId}&`, true),
);
export const addDeliveryDeviceDetails = cloudCall((row: OfGroup<DeliveryDeviceDetailRow>) =>
  write('POST', '/device/detail/add?', row, true),
);
export const deleteDeliveryDeviceDetails = cloudCall((groupId: GroupId, id: Id) =>
  remove(route`/device/detail/del?id=${id}&groupId=${groupId}&`),
);

export const getMonitorDevList = cloudCall((groupId: GroupId) =>
  readList<CloudMonitorRow>(route`/cctv/overview?group_id=${groupId}&`),
);
/** Adds the row, or replaces the one with its `id`. */
export const setMonitorDev = cloudCall((groupId: GroupId, request: { groupId: GroupId; data: CloudMonitorRow }) =>
  write('POST', route`/cctv/overview/upsert?group_id=${groupId}&`, request),
);
export const deleteMonitorDev = cloudCall((groupId: GroupId, id: Id) =>
  remove(route`/cctv/overview/del?groupId=${groupId}&id=${id}&`),
);

export const getMonitorManufactorList = cloudCall((groupId: GroupId) =>
  readList<{ mfrs: string }>(route`/cctv/mfrs?group_id=${groupId}&`),
);

type CameraSearch = { keyword?: string; mfrs?: string; type?: string };

/** Searches the cloud's catalogue of cameras by a part of the model, by maker and by type. */
export const searchMonitorDevList = cloudCall(
  ({ keyword = '', mfrs, type }: CameraSearch = {}): CloudRequest<{ list: CatalogueCamera[] }> => ({
    method: 'GET',
    route: `${route`/intanalysis/cctv/search?keyword=${keyword}`}${given('&mfrs=', mfrs)}${given('&type=', type)}&access_token=`,
    timeout,
  }),
);

/** Updates the rows of devices to the network's current state. */
export const refreshDelivery = cloudCall((request: { groupId: GroupId }) => write('POST', '/refresh?', request));

type PdfRequest = { groupId: GroupId; source: 'app'; diagnosisId?: string; language?: string };

/** `data` is the new document's id. */
export const generateDeliveryPdf = cloudCall(
  (request: PdfRequest): CloudRequest<{ data: string | number }> => write('POST', '/generatePdf?', request),
);
