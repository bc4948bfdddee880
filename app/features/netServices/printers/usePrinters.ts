import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudPrinterEntry } from '#/services/cloud/printers';
import { initAllManuList } from './cloudPrinterApi';
import { formOf, type PrinterInfo } from './printerForm';
import { readPrinters, removePrinter } from './printers';

/** Reads that begin so are renewed when a printer is saved or deleted. */
export const printersKey = ({ lnid }: NetworkRecord) => ['printers', lnid];

/** A network's printers, and what takes one away. */
export const usePrinters = (network: NetworkRecord) => {
  const key = printersKey(network);
  const read = useRead(key, () => {
    // The editor, which may come next, needs them.
    void initAllManuList();
    return readPrinters(network);
  });
  const removal = useWrite(
    (printer: CloudPrinterEntry) => removePrinter(network, printer),
    key,
    () => toast.success(I18n.t('CloudPrinter.delSuccess')),
  );
  return { read, removal };
};

/** A printer as it is by now; until that is known, as its page was opened with it. */
export const usePrinter = (network: NetworkRecord, opened: PrinterInfo): PrinterInfo => {
  const { data } = usePrinters(network).read;
  const now = data?.find(({ id }) => `${id}` === `${opened.id}`);
  return now ? { ...formOf(now), ...now } : opened;
};
