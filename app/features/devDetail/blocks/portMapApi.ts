import { Urls } from '#/core/constants/Urls';
import { type CloudRequest, cloudCall } from '#/services/cloud/cloudCall';

const { nimboPath } = Urls;

/** A port as the cloud lists it. Any field can be missing. */
export type MapPort = {
  /** "GigabitEthernet 0/1" */
  name?: string;
  alias?: string;
  order?: string | number;
  port?: string | number;
  mediumType?: string;
  enable?: string;
  isUplink?: string;
  status?: string;
  speed?: string;
  poeStatus?: string;
  /** "FALSE" unless it is blocked. */
  isBlock?: string;
};

/** A model's front panel: rows of ports with gaps between them. */
export type Layout<Place> = { ports?: (Place | null | '' | undefined)[][] };

type PortQuery = { sn: string; page?: number; pageSize?: number };

export const AcPortApi = {
  getPortList: cloudCall(
    ({ sn, page = 1, pageSize = 100 }: PortQuery): CloudRequest<{ portList: MapPort[] }> => ({
      method: 'GET',
      route: nimboPath.getACPortList(sn, page, pageSize),
      timeout: 8000,
    }),
    ({ code, portList }) => ({ code, ports: Array.isArray(portList) ? portList : undefined }),
  ),
  getAcModel: cloudCall(
    ({ model }: { model: string }): CloudRequest<{ pannelInfo: Layout<{ type: string; port: string | number }> }> => ({
      via: 'direct',
      method: 'GET',
      route: nimboPath.getACPannel(model),
    }),
  ),
};

export const getSwitchPorts = cloudCall(
  (sn: string): CloudRequest<{ ports: MapPort[] }> => ({
    via: 'direct',
    method: 'GET',
    route: nimboPath.getSwitchCctvList(sn),
  }),
);

export const getSwitchModel = cloudCall(
  (model: string): CloudRequest<{ pannelInfo: Layout<string> }> => ({
    via: 'direct',
    method: 'POST',
    route: nimboPath.postSwitchPannel,
    data: { model },
  }),
);
