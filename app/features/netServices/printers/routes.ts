import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudPrinterEntry } from '#/services/cloud/printers';
import type { LinkModeEntry } from './cloudPrinterApi';
import type { PrinterInfo } from './printerForm';

/** What goes along until the flow ends where it has begun. */
type Flow = {
  network: NetworkRecord;
  /** Reads the printers of the page that began it anew. */
  refreshData?: () => void;
  /** Where it ends; the list of printers unless it says otherwise. */
  backPage?: string;
  /** The network's page hears that the programme is in use. */
  loadData?: () => void;
};

declare module '#/core/navigation' {
  interface Routes {
    /** `isTestSuccess`: a test page has just come out. */
    CloudPrinter: { network: NetworkRecord; isTestSuccess?: boolean };
    /** `successCallback`: hears of a new printer before the result is shown, and may close the editor. */
    ConfigCloudPrinter: Flow & {
      isEdit: boolean;
      printerData?: CloudPrinterEntry;
      successCallback?: (editor: { key: string }) => void;
    };
    AddPrinterResult: Flow & {
      isEdit?: boolean;
      addSuccess?: boolean;
      printerInfo: PrinterInfo;
      linkModeList?: readonly LinkModeEntry[];
    };
    TestPrinter: Flow & { printerInfo: PrinterInfo };
    SearchPrintSupport: { network: NetworkRecord };
  }
}

export const printerRoutes = {
  default: {
    default: {
      CloudPrinter: { screen: lazyScreen(() => import('./CloudPrinter')) },
      ConfigCloudPrinter: { screen: lazyScreen(() => import('./ConfigCloudPrinter')) },
      AddPrinterResult: { screen: lazyScreen(() => import('./AddPrinterResult')) },
      TestPrinter: { screen: lazyScreen(() => import('./TestPrinter')) },
      SearchPrintSupport: { screen: lazyScreen(() => import('./SearchPrintSupport')) },
    },
  },
} satisfies ModuleScreenMap;
