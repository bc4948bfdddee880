import { openLastingVault, type Vault } from '#/core/storage/secrets';
import { isSecretName } from '#/core/telemetry/secretFields';
import { storage } from '#/platform/storage';

const SEALED = '$sealed';

const toText = (records: object[], vault: Vault) =>
  JSON.stringify(records, (name, value) =>
    value && typeof value === 'string' && isSecretName(name) ? { [SEALED]: vault.seal(value) } : value,
  );

/** A secret whose key is gone comes back empty, as if it had never been set. */
const fromText = (text: string, vault: Vault) =>
  JSON.parse(text, (_, value) => (value?.[SEALED] ? (vault.unseal(value[SEALED]) ?? '') : value));

/**
 * A small list of records that survives restarts, in the order in which they were added. It hands out its own records:
 * change one and pass it to `update`. Every change is written whole, then announced.
 */
export class LocalJsonStore<T extends object = Record<string, unknown>> {
  private readonly key: string;
  private records: T[] = [];
  private reading: Promise<void> | undefined;
  private wasCleared = false;
  private turn: Promise<void> = Promise.resolve();
  private readonly listeners = new Set<() => void>();

  constructor(name: string) {
    this.key = `records:${name}`;
  }

  /** Never fails; what was changed in the meantime stays. */
  load(): Promise<void> {
    return this.read().catch((error) => console.error(`${this.key} cannot be read:`, error));
  }

  query({ filter }: { filter?: (record: T) => unknown } = {}): T[] {
    return this.records.filter((record) => !filter || filter(record));
  }

  push(record: T): T {
    this.records.push(record);
    void this.write();
    return record;
  }

  /** Takes a record that `query` gave. */
  update(record: T): void {
    if (this.records.includes(record)) void this.write();
  }

  /** Takes a record that `query` gave. */
  delete(record: T): void {
    if (!this.records.includes(record)) return;
    this.records = this.records.filter((other) => other !== record);
    void this.write();
  }

  clearAll(): Promise<void> {
    this.records = [];
    this.wasCleared = true;
    return this.write();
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
    this.reading ??= this.readStored().catch((error) => {
      this.reading = undefined;
      throw error;
    });
    return this.reading;
  }

  private async readStored() {
    const [text, vault] = await Promise.all([storage.getItem(this.key), openLastingVault()]);
    if (!text || this.wasCleared) return;
    try {
      this.records = [...fromText(text, vault), ...this.records];
    } catch (error) {
      console.error(`${this.key} is damaged:`, error);
    }
    this.announce();
  }

  /** Nothing is written over records that have not been read yet. */
  private write(): Promise<void> {
    this.turn = this.turn
      .then(() => this.read())
      .then(async () => storage.setItem(this.key, toText(this.records, await openLastingVault())))
      .finally(() => this.announce())
      .catch((error) => console.error(`${this.key} cannot be written:`, error));
    return this.turn;
  }
}
