import { isHostAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { demandList, type GroupId } from '#/services/cloud/cloudCall';
import {
  addEditPrinter,
  type CloudPrinterEntry,
  deletePrinter,
  getAllManuList,
  type PrinterMakerEntry,
} from '#/services/cloud/printers';

const words = (key: string, params?: object) => I18n.t(`ConfigCloudPrinter.${key}`, params);

/** The fields of a printer's form. */
export type CloudPrinterRecord = {
  /** -1: it isn't saved yet. */
  printerId: string | number;
  /** The maker's code. */
  manufactor: string;
  manufactName: string;
  productClass: string;
  driver: string;
  /** Its place in `linkModeList`; -1: none is chosen. */
  linkModeIndex: number;
  printerIp: string;
  printerSharedName: string;
  position: string;
  labelName: string;
};

/** What is saved: the form, and the printer's other fields in the cloud. */
export type SavedRecord = CloudPrinterRecord & Partial<CloudPrinterEntry> & { groupId: GroupId };

/** All models that the cloud supports, by maker. Empty until it is loaded. */
export const allManuList: PrinterMakerEntry[] = [];

let loading: Promise<PrinterMakerEntry[]> | undefined;

const load = async () => {
  const { success, msg, list } = await getAllManuList();
  if (!success) throw new Error(msg);
  allManuList.splice(0, allManuList.length, ...demandList(list));
  return allManuList;
};

/** Throws if the list can't be read. */
export const readAllManuList = async (): Promise<PrinterMakerEntry[]> => {
  if (allManuList.length) return allManuList;
  loading ??= load().finally(() => {
    loading = undefined;
  });
  return loading;
};

export const usePrinterMakers = () => useRead(['printerMakers'], readAllManuList);

/** Never throws: after a failure, the list is empty. */
export const initAllManuList = async (): Promise<void> => {
  await readAllManuList().catch((error) => console.warn('the printer models could not be read', error));
};

const VIA_PC = 'VIA_PC';

/**
 * Returns a way to connect a printer, with its texts in the user's language. `mode`: its name in the cloud. `key`:
 * where its texts stand.
 */
const linkMode = (mode: string, key: string) => ({
  mode,
  /** Only printers of a computer have a share name. */
  isShared: mode === VIA_PC,
  get name() {
    return words(`${key}.name`);
  },
  get tip() {
    return words(`${key}.tip`);
  },
  /** The label of the address field. */
  get modeIpName() {
    return words(`${key}.address`);
  },
  get modeIpTip() {
    return words('addressExample');
  },
});

export type LinkModeEntry = ReturnType<typeof linkMode>;

/** The ways to connect a printer to the network. */
export const linkModeList: LinkModeEntry[] = [
  linkMode('VIA_SW', 'byCable'),
  linkMode('VIA_AP', 'byWifi'),
  linkMode(VIA_PC, 'byComputer'),
  linkMode('VIA_SERVER', 'byServer'),
];

/** Returns the faults of a printer's form, in the order of its fields. */
export const printerFaults = (record: CloudPrinterRecord & { connectionType?: string }) => {
  const { manufactor, productClass, linkModeIndex, printerIp, printerSharedName, labelName } = record;
  const mode = linkModeList[linkModeIndex];
  const faults: Partial<Record<keyof CloudPrinterRecord, string>> = {};
  if (!manufactor) faults.manufactor = words('needsMaker');
  if (!productClass) faults.productClass = words('needsModel');
  // The cloud may have ways to connect that this list lacks.
  if (!mode && !record.connectionType) faults.linkModeIndex = words('needsLinkMode');
  if (mode && !isHostAddress(printerIp)) faults.printerIp = I18n.t('components.needsIp');
  if (mode?.isShared && !printerSharedName.trim()) faults.printerSharedName = words('needsShareName');
  if (!labelName.trim()) faults.labelName = words('needsLabel');
  return faults;
};

/** Converts a form to the cloud's fields. */
export const toCloud = (record: SavedRecord): Partial<CloudPrinterEntry> => {
  const { printerId, manufactor, manufactName, productClass, linkModeIndex, ...others } = record;
  const { printerIp, printerSharedName, position, labelName, ...cloudFields } = others;
  const mode = linkModeList[linkModeIndex];
  return {
    ...cloudFields,
    manufacture: manufactor,
    model: productClass,
    connectionType: mode?.mode ?? record.connectionType ?? '',
    clientIp: printerIp,
    clientQueue: mode?.isShared ? printerSharedName.trim() : (record.clientQueue ?? ''),
    location: position.trim(),
    label: labelName.trim(),
  };
};

type Answer = { code: number; msg: string };

/**
 * Adds a printer at the cloud or, with `isEdit`, changes it. Returns the `code` 0 if it was saved, -1 if it was not
 * sent or not answered.
 */
export const setCloudPrinter = async (
  isEdit: boolean,
  record: SavedRecord,
): Promise<Answer & { printer?: CloudPrinterEntry }> => {
  const [fault] = Object.values(printerFaults(record));
  if (fault) return { code: -1, msg: fault };
  const { id, ...printer } = toCloud(record);
  const sentPrinter: Partial<CloudPrinterEntry> = isEdit ? { ...printer, id } : printer;
  const reply = await addEditPrinter(sentPrinter);
  return { code: reply.code ?? -1, msg: reply.msg, printer: reply.printer ?? (sentPrinter as CloudPrinterEntry) };
};

/** `code`: 0 if deleted, -1 if not answered. */
export const delCloudPrinter = async ({ id, groupId }: CloudPrinterEntry): Promise<Answer> => {
  const { code = -1, msg } = await deletePrinter(id, groupId, {});
  return { code, msg };
};
