import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { type Editing, type Part, partKey, storePart } from './useEditing';

// Writes to the lists of a report.

type Id = string | number;
type ListRow = { id?: Id };

/** A list and what is said when it can't be written. */
export type List<T extends ListRow = ListRow> = {
  read: () => Promise<CloudResult<{ list: T[] }>>;
  failure: string;
};

/** As it is now. Fails when the cloud doesn't tell. */
export const readRows = async <T extends ListRow>({ network }: Editing, { read, failure }: List<T>): Promise<T[]> => {
  const reply = await callInTenant(network, read);
  if (!reply.success) throw new Error([I18n.t(failure), reasonOf(reply)].filter(Boolean).join('\n'));
  return reply.list ?? [];
};

/** Whether a row of the cloud has what was sent. */
export const holds = (row: object, sent: object): boolean =>
  Object.entries(sent).every(([name, value]) => `${row[name as keyof typeof row] ?? ''}` === `${value ?? ''}`);

/** Adds the row of one form. A second try there doesn't add what the first one has stored. */
export const rowAdder = (editing: Editing, list: List) => {
  let before: (Id | undefined)[] | undefined;
  return async (row: object, add: () => Promise<CloudResult>): Promise<void> => {
    const isThere = async () => {
      const rows = await readRows(editing, list);
      before ??= rows.map(({ id }) => id);
      return rows.some((one) => !before?.includes(one.id) && holds(one, row));
    };
    if (await isThere()) editing.noteChange();
    else await storePart(editing, list.failure, add, isThere);
  };
};

export const removeRow = (editing: Editing, list: List, id: Id, remove: () => Promise<CloudResult>): Promise<void> =>
  storePart(editing, list.failure, remove, async () => !(await readRows(editing, list)).some((row) => row.id === id));

/** Removes rows of a screen, and reads their part anew. */
export const useRemoval = <Row extends { id: Id }>(
  editing: Editing,
  part: Part,
  list: List,
  remove: (row: Row) => Promise<CloudResult>,
  onDone: () => void,
) =>
  useWrite((row: Row) => removeRow(editing, list, row.id, () => remove(row)), partKey(editing.network, part), onDone);
