import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudPrinterEntry } from '#/services/cloud/printers';
import { initAllManuList } from './cloudPrinterApi';
import { formOf, type PrinterInfo } from './printerForm';
import { readPrinters, removePrinter } from './printers';

/** Reads whose keys begin with this are renewed when a printer is saved or deleted. */
export const printersKey = ({ lnid }: NetworkRecord) => ['printers', lnid];

/** Returns the query for a network's printers, and the write that deletes one. */
export const usePrinters = (network: NetworkRecord) => {
  const key = printersKey(network);
  const query = useRead(key, () => {
    // The form, which may open next, needs the models.
    void initAllManuList();
    return readPrinters(network);
  });
  const removal = useWrite(
    (printer: CloudPrinterEntry) => removePrinter(network, printer),
    key,
    () => toast.success(I18n.t('CloudPrinter.delSuccess')),
  );
  return { query, removal };
};

/** Returns a printer as it is now, or, until that is read, as it was passed to the page. */
export const usePrinter = (network: NetworkRecord, passedPrinter: PrinterInfo): PrinterInfo => {
  const { data } = usePrinters(network).query;
  const currentPrinter = data?.find(({ id }) => `${id}` === `${passedPrinter.id}`);
  return currentPrinter ? { ...formOf(currentPrinter), ...currentPrinter } : passedPrinter;
};
