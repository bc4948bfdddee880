/** The data of a network's report in the cloud. */
export type DeliveryTitleInfo = {
  id?: string | number;
  title?: string;
  introduction?: string;
  deliveryTime?: string | number;
  containTeamInfo?: boolean;
  /** True: the report shows the last smart check, despite the name. */
  ignoreDiagnoseWarn?: boolean;
  containTopoDetail?: boolean;
  containCctv?: boolean;
};

/** The same as the form names it. Absent fields stay unchanged. */
export type ReportValues = {
  reportTitle?: string;
  projectIntroduction?: string;
  deliveryTime?: string | number | Date;
  showProjectTeam?: boolean;
  showSmartCheck?: boolean;
  showPortUnAndDownLink?: boolean;
  showMonitorInfo?: boolean;
};

/** Data that all reports of the account share. `logo`: a picture's address. */
export type DeliveryPdfInfo = { copyright?: string; logo?: string };

type RowId = string | number;

export type DeliveryTeamMember = { id: RowId; username: string; title?: string; phone?: string };

/** "MANUAL": the user has added the row, and may delete it. */
type AddingMode = 'MANUAL' | (string & {});

export type DeliveryDeviceOverviewRow = {
  id: RowId;
  productClass: string;
  productType?: string;
  amount: number | string;
  remark?: string;
  addingMode?: AddingMode;
};

export type DeliveryDeviceDetailRow = {
  id: RowId;
  sn: string;
  productClass: string;
  productType?: string;
  aliasName?: string;
  mac?: string;
  localIp?: string;
  webName?: string;
  webPassword?: string;
  telnetName?: string;
  telnetPassword?: string;
  addingMode?: AddingMode;
};

/** One kind of camera, as the cloud keeps it. */
export type CloudMonitorRow = {
  id?: RowId;
  mfrs: string;
  model: string;
  cctvType?: string;
  amount: number;
  remarkId?: RowId;
  remark?: string;
  addingMode?: AddingMode;
};

/** The same, with the names of the screens. */
export type MonitorDeviceRow = {
  id?: RowId;
  manufacture: string;
  productClass: string;
  productType: string;
  count: string;
  remarkId?: RowId;
  remark: string;
  addingMode?: AddingMode;
};

/** A camera of the cloud's catalogue. */
export type CatalogueCamera = { mfrs: string; model: string; cctvType?: string; remarkId?: RowId; remark?: string };

export const isOwnRow = ({ addingMode }: { addingMode?: AddingMode }) => addingMode === 'MANUAL';
