import type { LayerName } from '#/model/topology/TopoLayer';
import type { DeviceRecord } from './DeviceRecord';

export type DeviceListQuery = {
  /** Asks for this one device. */
  sn?: string;
  /** One product type, or several with commas between. */
  productType?: string;
  /** "ON": online; "OFF": not online. */
  status?: string | null;
  productClass?: string;
  /** Asks for one layer of the topology. */
  workRole?: LayerName | (string & {});
  /** Has no effect: every source gives its whole list. */
  page?: number;
  perPage?: number;
  /** Ask the cloud for channels and for client counts. */
  require_channel?: boolean;
  require_sta?: boolean;
  /** Searched by the cloud. */
  searchKey?: string;
};

/** `code` 0: success. After a failure the list is empty, so look at the code first. */
export type DeviceList = { code: number; msg: string; deviceList: DeviceRecord[]; totalCount?: number };
