import type { CloudPrinterEntry } from '#/services/cloud/printers';
import { allManuList, type CloudPrinterRecord, linkModeList } from './cloudPrinterApi';

export const emptyForm: CloudPrinterRecord = {
  printerId: -1,
  manufactor: '',
  manufactName: '',
  productClass: '',
  driver: '',
  linkModeIndex: -1,
  printerIp: '',
  printerSharedName: '',
  position: '',
  labelName: '',
};

/** The maker's name, or its code while the makers aren't known. */
export const makerName = (code: string) => allManuList.find(({ manufacture }) => manufacture === code)?.name ?? code;

/** Converts a printer, as the cloud has it, to the fields of the form. */
export const formOf = (printer: Partial<CloudPrinterEntry>): CloudPrinterRecord => ({
  printerId: printer.id ?? -1,
  manufactor: printer.manufacture ?? '',
  manufactName: makerName(printer.manufacture ?? ''),
  productClass: printer.model ?? '',
  driver: printer.driver ?? '',
  linkModeIndex: linkModeList.findIndex(({ mode }) => mode === printer.connectionType),
  printerIp: printer.clientIp ?? '',
  printerSharedName: printer.clientQueue ?? '',
  position: printer.location ?? '',
  labelName: printer.label ?? '',
});

/** A printer for the result page and the test page, with the fields of the list and of the form. */
export type PrinterInfo = Partial<CloudPrinterEntry> & Partial<CloudPrinterRecord>;

/** Converts a listed printer for the test page. */
export const printerInfoOf = (printer: CloudPrinterEntry) => ({
  printId: printer.id,
  manufactor: printer.manufacture,
  productClass: printer.model,
  linkMode: printer.connectionType,
  printerIp: printer.clientIp,
  printerSharedName: printer.clientQueue,
  position: printer.location,
  labelName: printer.label,
  ...printer,
});

/** Fields that are changed together. */
const fieldGroups: (keyof CloudPrinterRecord)[][] = [
  ['manufactor', 'manufactName', 'productClass', 'driver'],
  ['linkModeIndex', 'printerIp', 'printerSharedName'],
  ['position'],
  ['labelName'],
];

/** Returns what the user has changed since the form was filled. */
export const changesOf = (firstForm: CloudPrinterRecord, form: CloudPrinterRecord): Partial<CloudPrinterRecord> =>
  Object.fromEntries(
    fieldGroups
      .filter((fields) => fields.some((name) => name !== 'manufactName' && firstForm[name] !== form[name]))
      .flat()
      .map((name) => [name, form[name]]),
  );
