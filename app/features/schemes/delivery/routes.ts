import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { UnsavedReport } from './edit/reportForm';

declare module '#/core/navigation' {
  interface Routes {
    /** `fromNimbo`: opened from a notice. */
    DeliveryReportIndex: NetworkParams;
    DeliveryReportPdf: { network: NetworkRecord };
    EditDeliveryReportPdf: { network: NetworkRecord; unsaved: UnsavedReport };
  }
}

export const deliveryRoutes = {
  default: {
    default: {
      DeliveryReportIndex: { screen: lazyScreen(() => import('./DeliveryReportIndex')) },
      DeliveryReportPdf: { screen: lazyScreen(() => import('./DeliveryReportPdf')) },
      EditDeliveryReportPdf: { screen: lazyScreen(() => import('./edit/EditDeliveryReportPdf')) },
    },
  },
} satisfies ModuleScreenMap;
