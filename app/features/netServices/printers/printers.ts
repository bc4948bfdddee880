import { ensureSuccess } from '#/core/changes/ensureSuccess';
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

type Id = CloudPrinterEntry['id'];
type Sent = ReturnType<typeof toCloud>;

/** What an open form has sent, perhaps without an answer. */
export type Draft = {
  /** The printers that existed before. */
  known?: Id[];
  /** For a new printer. */
  sent: Sent[];
  /** For a change. */
  forms?: CloudPrinterRecord[];
};

const fields = ['manufacture', 'model', 'connectionType', 'clientIp', 'clientQueue', 'location', 'label'] as const;
const isSame = (a: Partial<CloudPrinterEntry>, b: Partial<CloudPrinterEntry>) =>
  fields.every((name) => (a[name] ?? '') === (b[name] ?? ''));
const hasId = (id?: Id) => (printer: CloudPrinterEntry) => `${printer.id}` === `${id}`;

const send = async (network: NetworkRecord, record: SavedRecord, isMine: (printer: CloudPrinterEntry) => boolean) => {
  const { code, msg, printer } = await inGroup(network, () => setCloudPrinter(record.id !== undefined, record));
  if (code === 0 && printer?.id !== undefined) return printer;
  // The answer lacks the printer's id, or was lost after the printer had been saved.
  const printers = code <= 0 ? await readPrinters(network).catch(() => []) : [];
  const wanted = toCloud(record);
  const existingPrinter =
    printers.find((otherPrinter) => isMine(otherPrinter) && isSame(otherPrinter, wanted)) ??
    (code === 0 ? printer : undefined);
  if (!existingPrinter) throw new Error(msg);
  return existingPrinter;
};

/** Adds a printer, or changes it if an earlier try with the same `draft` has added it. */
const addPrinter = async (network: NetworkRecord, form: CloudPrinterRecord, draft: Draft) => {
  const printers = await readPrinters(network);
  draft.known ??= printers.map(({ id }) => id);
  const { known, sent } = draft;
  const isNew = (printer: CloudPrinterEntry) => !known.some((id) => hasId(id)(printer));
  const made = printers.find((printer) => isNew(printer) && sent.some((earlier) => isSame(earlier, printer)));
  const record: SavedRecord = { ...made, ...form, groupId: network.nimboGroupId };
  const wanted = toCloud(record);
  if (made && isSame(made, wanted)) return made;
  sent.push(wanted);
  return send(network, record, isNew);
};

/** Writes only what was changed in the form; a colleague may have changed the rest. */
const changePrinter = async (
  network: NetworkRecord,
  firstPrinter: CloudPrinterRecord,
  form: CloudPrinterRecord,
  draft: Draft,
) => {
  const currentPrinter = (await readPrinters(network)).find(hasId(firstPrinter.printerId));
  if (!currentPrinter) throw new Error(I18n.t('ConfigCloudPrinter.printerGone'));
  const { forms = [] } = draft;
  const changes = Object.assign({}, ...[firstPrinter, ...forms].map((printer) => changesOf(printer, form)));
  const record: SavedRecord = {
    ...currentPrinter,
    ...formOf(currentPrinter),
    ...changes,
    groupId: network.nimboGroupId,
  };
  draft.forms = [...forms, form];
  return send(network, record, hasId(currentPrinter.id));
};

/** Saves the form, and returns the printer as the cloud has it. `firstPrinter`: the form as it was opened. */
export const savePrinter = async (
  network: NetworkRecord,
  firstPrinter: CloudPrinterRecord,
  form: CloudPrinterRecord,
  draft: Draft,
): Promise<CloudPrinterEntry | undefined> => {
  const isEdit = firstPrinter.printerId !== -1;
  const printer = await (isEdit ? changePrinter(network, firstPrinter, form, draft) : addPrinter(network, form, draft));
  // A network with a printer is shared at once. The save doesn't wait for that.
  void openSharing(network).catch((error) => console.warn('the printers could not be shared', error));
  return printer;
};

export const removePrinter = (network: NetworkRecord, printer: CloudPrinterEntry): Promise<void> =>
  makeChange(
    () => inGroup(network, (groupId) => ensureSuccess(delCloudPrinter({ groupId, ...printer }))),
    async () => !(await readPrinters(network)).some(hasId(printer.id)),
  );
