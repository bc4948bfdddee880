import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { IpSegment } from '#/services/cloud/ipManagement';
import type { LinkKind } from '#/services/switch/cloud/ports';
import type { IpAddressCell } from './ipCells';
import type { IpPool } from './ipRanges';

/** `loadData`: has the previous screen read again. */
type IpTarget = NetworkParams & { loadData?: () => void };

declare module '#/core/navigation' {
  interface Routes {
    /** `noticeData`: the alarm that told of a conflict. */
    IpManageShowStatus: { network: NetworkRecord; noticeData?: object };
    IpManageDetail: IpTarget & { range: IpSegment; pool: IpPool };
    IpManageAdd: IpTarget & { pool: IpPool };
    IpManageBatchRemark: NetworkParams & {
      ipGroupType: 'dhcp' | 'static';
      staIplist: IpAddressCell[];
      allStaType: LinkKind[];
      reloadFunc: () => void;
    };
  }
}

export const ipManageRoutes = {
  default: {
    default: {
      IpManageShowStatus: { screen: lazyScreen(() => import('./IpManageShowStatus')) },
      IpManageDetail: { screen: lazyScreen(() => import('./IpManageDetail')) },
      IpManageAdd: { screen: lazyScreen(() => import('./IpManageAdd')) },
      IpManageBatchRemark: { screen: lazyScreen(() => import('./IpManageBatchRemark')) },
    },
  },
} satisfies ModuleScreenMap;
