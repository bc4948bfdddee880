import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

type Id = string | number;

export type CloudPrinterEntry = {
  id: Id;
  groupId?: GroupId;
  /** The maker's code. */
  manufacture: string;
  model: string;
  driver?: string;
  /** How the cloud reaches it, such as "VIA_PC". */
  connectionType: string;
  clientIp: string;
  /** Its share name on the PC that it is connected to. */
  clientQueue: string;
  location: string;
  label: string;
};

/** A maker with the models that the cloud can drive. */
export type PrinterMakerEntry = { name: string; manufacture: string; list?: { model: string; driver?: string }[] };

const slow = { timeout: 30000, wait: 30000 };

/** Every printer model that the cloud can drive. */
export const getAllManuList = cloudCall(
  (): CloudRequest<{ list: PrinterMakerEntry[] }> => ({
    method: 'GET',
    route: '/service/api/cloud/print/printer/model/list?access_token=',
    data: {},
    quiet: true,
    ...slow,
  }),
);

export const getPrinterList = cloudCall(
  (groupId: GroupId): CloudRequest<{ list: CloudPrinterEntry[] }> => ({
    method: 'GET',
    route: route`/service/api/cloud/print/printer/list?group_id=${groupId}&access_token=`,
    data: {},
    ...slow,
  }),
);

const routeOf = (printerId: Id, groupId: GroupId) =>
  route`/service/api/cloud/print/printer/${printerId}?group_id=${groupId}&access_token=`;

/**
 * Changes a printer, or adds it if it has no `id`. `confType`: the key of the scene programme that makes the change.
 */
export const addEditPrinter = cloudCall(
  (printer: Partial<CloudPrinterEntry>, confType?: string): CloudRequest<{ printer: CloudPrinterEntry }> => ({
    method: 'POST',
    route: `/service/api/cloud/print/printer?${confType ? route`smartscene_conf_type=${confType}&` : ''}access_token=`,
    data: printer,
    ...slow,
  }),
);

export const deletePrinter = cloudCall((printerId: Id, groupId: GroupId, data: object) => ({
  method: 'DELETE',
  route: routeOf(printerId, groupId),
  data,
  ...slow,
}));

/** Opens the page on which visitors print, and returns its address and code. */
export const openPrinterShareUrl = cloudCall(
  (data: { groupId: GroupId }): CloudRequest<{ shareUrl: string; shareCode: string }> => ({
    method: 'POST',
    route: '/service/api/cloud/print/share/enable?access_token=',
    data,
    ...slow,
  }),
);

export const getTestPrinterPage = cloudCall(
  (printerId: Id, groupId: GroupId): CloudRequest<{ data: { fileUrl: string } }> => ({
    method: 'GET',
    route: route`/service/api/cloud/print/test/file?printer_id=${printerId}&group_id=${groupId}&access_token=`,
    data: {},
    ...slow,
  }),
);

export const startPrint = cloudCall(
  (data: { groupId: GroupId; printerId: Id; fileUrl: string }): CloudRequest<{ data: { jobId: Id } }> => ({
    method: 'POST',
    route: '/service/api/cloud/print/test/execute?access_token=',
    data,
    ...slow,
  }),
);

export const getPrintJobInfo = cloudCall(
  (jobId: Id, groupId: GroupId): CloudRequest<{ data: { status: string } }> => ({
    method: 'GET',
    route: route`/service/api/cloud/print/job/queue/${jobId}?group_id=${groupId}&access_token=`,
    data: {},
    ...slow,
  }),
);
