import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudPrinterEntry } from '#/services/cloud/printers';
import type { LinkModeEntry } from './cloudPrinterApi';
import type { PrinterInfo } from './printerForm';

/** Passed from page to page, until the flow ends where it began. */
type Flow = {
  network: NetworkRecord;
  /** Renews the printers on the page where the flow began. */
  refreshData?: () => void;
  /** The page where the flow ends, by default the list of printers. */
  backPage?: string;
  /** Tells the network's page that the programme is in use. */
  loadData?: () => void;
};

declare module '#/core/navigation' {
  interface Routes {
    /** `isTestSuccess`: a test page has just been printed. */
    CloudPrinter: { network: NetworkRecord; isTestSuccess?: boolean };
    /** `successCallback`: called for a new printer before the result is shown. It may close the form. */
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
