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
type SentPrinter = ReturnType<typeof toCloud>;

/** What an open form has sent to save its printer, perhaps without an answer. */
export type SaveProgress = {
  /** The printers that existed before. */
  knownIds?: Id[];
  /** For a new printer. */
  sent: SentPrinter[];
  /** For a change. */
  forms?: CloudPrinterRecord[];
};

const fields = ['manufacture', 'model', 'connectionType', 'clientIp', 'clientQueue', 'location', 'label'] as const;
const isSame = (a: Partial<CloudPrinterEntry>, b: Partial<CloudPrinterEntry>) =>
  fields.every((name) => (a[name] ?? '') === (b[name] ?? ''));
const hasId = (id?: Id) => (printer: CloudPrinterEntry) => `${printer.id}` === `${id}`;

/**
 * Saves a printer at the cloud, and returns it with its id. If no answer came, looks for it among the printers for
 * which `mayBeIt` is true, and throws if it isn't there.
 */
const send = async (network: NetworkRecord, record: SavedRecord, mayBeIt: (printer: CloudPrinterEntry) => boolean) => {
  const { code, msg, printer } = await inGroup(network, () => setCloudPrinter(record.id !== undefined, record));
  if (code === 0 && printer?.id !== undefined) return printer;
  // The answer lacks the printer's id, or was lost after the printer had been saved.
  const printers = code <= 0 ? await readPrinters(network).catch(() => []) : [];
  const newPrinter = toCloud(record);
  const savedPrinter =
    printers.find((otherPrinter) => mayBeIt(otherPrinter) && isSame(otherPrinter, newPrinter)) ??
    (code === 0 ? printer : undefined);
  if (!savedPrinter) throw new Error(msg);
  return savedPrinter;
};

/** Adds a printer to a network and returns it. If an earlier press has added it already, changes that one instead. */
const addPrinter = async (network: NetworkRecord, form: CloudPrinterRecord, progress: SaveProgress) => {
  const printers = await readPrinters(network);
  progress.knownIds ??= printers.map(({ id }) => id);
  const { knownIds, sent } = progress;
  const isNew = (printer: CloudPrinterEntry) => !knownIds.some((id) => hasId(id)(printer));
  const wasSent = (printer: CloudPrinterEntry) => sent.some((sentPrinter) => isSame(sentPrinter, printer));
  const addedPrinter = printers.find((printer) => isNew(printer) && wasSent(printer));
  const record: SavedRecord = { ...addedPrinter, ...form, groupId: network.nimboGroupId };
  const newPrinter = toCloud(record);
  if (addedPrinter && isSame(addedPrinter, newPrinter)) return addedPrinter;
  sent.push(newPrinter);
  return send(network, record, isNew);
};

/**
 * Changes a printer. Writes only what the user has changed in the form; a colleague may have changed the rest.
 * `firstForm`: the form as it was opened. `progress`: what it has sent before. The cloud may have that, even if no
 * answer came, so what the user has changed back since is written, too.
 */
const changePrinter = async (
  network: NetworkRecord,
  firstForm: CloudPrinterRecord,
  form: CloudPrinterRecord,
  progress: SaveProgress,
) => {
  const currentPrinter = (await readPrinters(network)).find(hasId(firstForm.printerId));
  if (!currentPrinter) throw new Error(I18n.t('ConfigCloudPrinter.printerGone'));
  const { forms = [] } = progress;
  const changes = Object.assign({}, ...[firstForm, ...forms].map((printer) => changesOf(printer, form)));
  const record: SavedRecord = {
    ...currentPrinter,
    ...formOf(currentPrinter),
    ...changes,
    groupId: network.nimboGroupId,
  };
  progress.forms = [...forms, form];
  return send(network, record, hasId(currentPrinter.id));
};

/** Adds or changes a printer, and returns it as the cloud has it. `firstForm`: the form as it was opened. */
export const savePrinter = async (
  network: NetworkRecord,
  firstForm: CloudPrinterRecord,
  form: CloudPrinterRecord,
  progress: SaveProgress,
): Promise<CloudPrinterEntry | undefined> => {
  const isEdit = firstForm.printerId !== -1;
  const printer = isEdit
    ? await changePrinter(network, firstForm, form, progress)
    : await addPrinter(network, form, progress);
  // A network with a printer is shared at once. The save doesn't wait for that.
  void openSharing(network).catch((error) => console.warn('the printers could not be shared', error));
  return printer;
};

export const removePrinter = (network: NetworkRecord, printer: CloudPrinterEntry): Promise<void> =>
  makeChange(
    () => inGroup(network, (groupId) => ensureSuccess(delCloudPrinter({ groupId, ...printer }))),
    async () => !(await readPrinters(network)).some(hasId(printer.id)),
  );
