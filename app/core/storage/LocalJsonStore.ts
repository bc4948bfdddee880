import { phoneStorage } from '#/core/storage/phoneStorage';
import { openVault, type Vault } from '#/core/storage/secrets';
import { untilDone } from '#/core/storage/untilDone';
import { isSecretName } from '#/core/telemetry/secretFields';

const ENCRYPTED_MARK = '$sealed';

const toText = (records: object[], vault: Vault) =>
  JSON.stringify(records, (name, value) =>
    value && typeof value === 'string' && isSecretName(name) ? { [ENCRYPTED_MARK]: vault.seal(value) } : value,
  );

/** A secret whose key is lost comes back empty. */
const fromText = <T>(text: string, vault: Vault): T[] =>
  JSON.parse(text, (_, value) => (value?.[ENCRYPTED_MARK] ? (vault.unseal(value[ENCRYPTED_MARK]) ?? '') : value));

type Access = 'read' | 'written';

/**
 * A small stored list, in the order in which records were added. `query` returns the records themselves: change one in
 * place and pass it to `update`. Each change writes the whole list, then calls the listeners.
 */
export class LocalJsonStore<T extends object = Record<string, unknown>> {
  private readonly key: string;
  private records: T[] = [];
  /** The stored records needn't be read any more: `records` contains them, or the list has been cleared. */
  private hasStoredRecords = false;
  /** What the phone has refused. It is tried again. */
  private readonly refused = new Set<Access>();
  private readonly retry = untilDone(
    () => (this.refused.has('written') ? this.write() : this.read()),
    () => !this.refused.size,
  );
  private readonly listeners = new Set<() => void>();
  private resolveLoading = () => {};
  private readonly loading = new Promise<void>((resolve) => {
    this.resolveLoading = resolve;
  });

  constructor(name: string) {
    this.key = `records:${name}`;
  }

  /**
   * Resolves when the stored records have been read, however long the phone refuses. Changes made meanwhile are kept.
   */
  load(): Promise<void> {
    void this.read();
    return this.loading;
  }

  query({ filter }: { filter?: (record: T) => unknown } = {}): T[] {
    return this.records.filter((record) => !filter || filter(record));
  }

  push(record: T): T {
    this.records.push(record);
    void this.write();
    return record;
  }

  /** `record` must be the store's own, not a copy. */
  update(record: T): void {
    if (this.records.includes(record)) void this.write();
  }

  /** `record` must be the store's own, not a copy. */
  delete(record: T): void {
    if (!this.records.includes(record)) return;
    this.records = this.records.filter((otherRecord) => otherRecord !== record);
    void this.write();
  }

  clearAll(): Promise<void> {
    this.records = [];
    this.hasStoredRecords = true;
    return this.write();
  }

  /** Returns whether the phone has refused to store the last change. It is lost if the application ends now. */
  isRefused(): boolean {
    return this.refused.has('written');
  }

  getEmitter() {
    return {
      addListener: (_event: 'change', listener: () => void) => {
        this.listeners.add(listener);
        return { remove: () => void this.listeners.delete(listener) };
      },
    };
  }

  private announce() {
    for (const listener of [...this.listeners]) listener();
  }

  private read(): Promise<void> {
    return this.access('read', async (readText) => void (await this.addStored(readText)));
  }

  private write(): Promise<void> {
    return this.access('written', async (readText) => {
      await this.addStored(readText);
      return toText(this.records, await openVault());
    }).finally(() => this.announce());
  }

  /**
   * Reads the stored records and puts them before those added since the start. Does nothing the next time, or if the
   * list has been cleared. If the stored text is damaged, keeps a copy of it and goes on without its records.
   */
  private async addStored(readText: () => Promise<string | null>) {
    const vault = await openVault();
    if (this.hasStoredRecords) return;
    const text = await readText();
    // `clearAll` may have set it while the text was being read: then the stored records are no longer wanted.
    if (text && !this.hasStoredRecords) {
      try {
        this.records = [...fromText<T>(text, vault), ...this.records];
      } catch (error) {
        console.error(`${this.key} is damaged:`, error);
        // The next write replaces this text, and there may be no other copy.
        await phoneStorage.setItem(`${this.key}.damaged`, text);
      }
      this.announce();
    }
    this.hasStoredRecords = true;
  }

  /** Reads or changes the stored text. If the phone refuses it, tries again later. */
  private access(access: Access, change: Parameters<typeof phoneStorage.changeItem>[1]): Promise<void> {
    return phoneStorage
      .changeItem(this.key, change)
      .then(() => {
        // A write reads first, so both are done.
        if (access === 'written') this.refused.clear();
        else this.refused.delete(access);
        this.resolveLoading();
      })
      .catch((error) => {
        console.error(`${this.key} cannot be ${access}:`, error);
        this.refused.add(access);
        this.retry();
      });
  }
}
