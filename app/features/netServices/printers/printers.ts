import { ensureSuccess } from '#/core/changes/ensureSuccess';
import type { EarlierSave } from '#/core/changes/noteIfAnswered';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudPrinterEntry, getPrinterList, openPrinterShareUrl } from '#/services/cloud/printers';
import {
  type CloudPrinterRecord,
  delCloudPrinter,
  type SavedRecord,
  setCloudPrinter,
  toCloud,
} from './cloudPrinterApi';
import { changesOf, formOf } from './printerForm';

/** Returns a network's printers. Throws if they can't be read. */
export const readPrinters = (network: NetworkRecord): Promise<CloudPrinterEntry[]> =>
  inGroup(network, async (groupId) => {
    const { success, msg, list } = await getPrinterList(groupId);
    if (!success) throw new Error(msg);
    return list ?? [];
  });

/** Has the cloud open the page on which visitors print. */
export const openSharing = async (network: NetworkRecord) => {
  const { code, msg, shareUrl, shareCode = '' } = await inGroup(network, (groupId) => openPrinterShareUrl({ groupId }));
  if (code !== 0) throw new Error(msg);
  return { shareUrl, shareCode };
};

const deviceFields = ['manufacture', 'model', 'connectionType', 'clientIp', 'clientQueue'] as const;
const allFields = [...deviceFields, 'location', 'label'] as const;
const isSame = (
  a: Partial<CloudPrinterEntry>,
  b: Partial<CloudPrinterEntry>,
  fields: readonly (typeof allFields)[number][] = allFields,
) => fields.every((name) => (a[name] ?? '') === (b[name] ?? ''));
const hasId = (id?: CloudPrinterEntry['id']) => (printer: CloudPrinterEntry) => `${printer.id}` === `${id}`;

/** Saves a printer at the cloud, and returns it with its id. If no answer came, looks whether it is there. */
const send = async (network: NetworkRecord, record: SavedRecord, earlierSave: EarlierSave) => {
  const { code, msg, printer } = await inGroup(network, () => setCloudPrinter(record.id !== undefined, record));
  if (code === 0 && printer?.id !== undefined) return printer;
  // The answer lacks the printer's id, or was lost after the printer had been saved.
  const printers = code <= 0 ? await readPrinters(network).catch(() => []) : [];
  const newPrinter = toCloud(record);
  const savedPrinter =
    printers.find((otherPrinter) => isSame(otherPrinter, newPrinter)) ?? (code === 0 ? printer : undefined);
  if (savedPrinter) return savedPrinter;
  earlierSave.isUnanswered ||= code < 0;
  throw new Error(msg);
};

/** Adds a printer to a network and returns it. An earlier press may have added it already, maybe with another name. */
const addPrinter = async (network: NetworkRecord, form: CloudPrinterRecord, earlierSave: EarlierSave) => {
  const record: SavedRecord = { ...form, groupId: network.nimboGroupId };
  const newPrinter = toCloud(record);
  const printers = await readPrinters(network);
  const addedPrinter = printers.find((printer) => isSame(printer, newPrinter));
  if (addedPrinter) return addedPrinter;
  const sentPrinter = earlierSave.isUnanswered
    ? printers.find((printer) => isSame(printer, newPrinter, deviceFields))
    : undefined;
  return send(network, { ...sentPrinter, ...record }, earlierSave);
};

/**
 * Changes a printer. Writes only what the user has changed in the form; a colleague may have changed the rest. After an
 * earlier try without an answer, writes the whole form. `firstForm`: the form as it was opened.
 */
const changePrinter = async (
  network: NetworkRecord,
  firstForm: CloudPrinterRecord,
  form: CloudPrinterRecord,
  earlierSave: EarlierSave,
) => {
  const currentPrinter = (await readPrinters(network)).find(hasId(firstForm.printerId));
  if (!currentPrinter) throw new Error(I18n.t('ConfigCloudPrinter.printerGone'));
  const currentForm = formOf(currentPrinter);
  const record: SavedRecord = {
    ...currentPrinter,
    ...currentForm,
    ...changesOf(earlierSave.isUnanswered ? currentForm : firstForm, form),
    groupId: network.nimboGroupId,
  };
  return send(network, record, earlierSave);
};

/** Adds or changes a printer, and returns it as the cloud has it. `firstForm`: the form as it was opened. */
export const savePrinter = async (
  network: NetworkRecord,
  firstForm: CloudPrinterRecord,
  form: CloudPrinterRecord,
  earlierSave: EarlierSave = {},
): Promise<CloudPrinterEntry | undefined> => {
  const isEdit = firstForm.printerId !== -1;
  const printer = isEdit
    ? await changePrinter(network, firstForm, form, earlierSave)
    : await addPrinter(network, form, earlierSave);
  // A network with a printer is shared at once. The save doesn't wait for that.
  void openSharing(network).catch((error) => console.warn('the printers could not be shared', error));
  return printer;
};

export const removePrinter = (network: NetworkRecord, printer: CloudPrinterEntry): Promise<void> =>
  makeChange(
    () => inGroup(network, (groupId) => ensureSuccess(delCloudPrinter({ groupId, ...printer }))),
    async () => !(await readPrinters(network)).some(hasId(printer.id)),
  );
