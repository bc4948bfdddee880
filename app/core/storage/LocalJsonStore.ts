import { phoneStorage } from '#/core/storage/phoneStorage';
import { openVault, type Vault } from '#/core/storage/secrets';
import { untilDone } from '#/core/storage/untilDone';
import { isSecretName } from '#/core/telemetry/secretFields';

const ENCRYPTED_MARK = '$sealed';

const toText = (records: object[], vault: Vault) =>
  JSON.stringify(records, (name, value) =>
    value && typeof value === 'string' && isSecretName(name) ? { [ENCRYPTED_MARK]: vault.seal(value) } : value,
  );

/** A secret whose key is gone comes back empty, as if it had never been set. */
const fromText = <T>(text: string, vault: Vault): T[] =>
  JSON.parse(text, (_, value) => (value?.[ENCRYPTED_MARK] ? (vault.unseal(value[ENCRYPTED_MARK]) ?? '') : value));

type Change = 'read' | 'written';

/**
 * A small list of records that survives restarts, in the order in which they were added. It hands out its own records:
 * change one and pass it to `update`. Every change is written whole, then announced.
 */
export class LocalJsonStore<T extends object = Record<string, unknown>> {
  private readonly key: string;
  private records: T[] = [];
  /** The stored records are among ours, or nobody wants them any more. */
  private isRead = false;
  /** What could not be done yet. */
  private readonly left = new Set<Change>();
  private readonly settle = untilDone(
    () => (this.left.has('written') ? this.write() : this.readStored()),
    () => !this.left.size,
  );
  private readonly listeners = new Set<() => void>();
  private tellRead = () => {};
  private readonly whenRead = new Promise<void>((resolve) => {
    this.tellRead = resolve;
  });

  constructor(name: string) {
    this.key = `records:${name}`;
  }

  /** Ends when the stored records are there, however long the phone refuses them. What was changed meanwhile stays. */
  load(): Promise<void> {
    void this.readStored();
    return this.whenRead;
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
    this.isRead = true;
    return this.write();
  }

  /** The phone has refused to keep the last change: when the application ends now, it is gone. */
  isRefused(): boolean {
    return this.left.has('written');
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

  /** Puts the stored records in front of ours, once. */
  private async read(stored: () => Promise<string | null>) {
    const vault = await openVault();
    if (this.isRead) return vault;
    const text = await stored();
    // All may have been cleared meanwhile.
    if (text && !this.isRead) {
      try {
        this.records = [...fromText<T>(text, vault), ...this.records];
      } catch (error) {
        console.error(`${this.key} is damaged:`, error);
        // The next write takes its place, and there may be no other copy.
        await phoneStorage.setItem(`${this.key}.damaged`, text);
      }
      this.announce();
    }
    this.isRead = true;
    return vault;
  }

  private readStored() {
    return this.change('read', async (stored) => void (await this.read(stored)));
  }

  private write(): Promise<void> {
    return this.change('written', async (stored) => {
      const vault = await this.read(stored);
      return toText(this.records, vault);
    }).finally(() => this.announce());
  }

  private change(what: Change, change: Parameters<typeof phoneStorage.changeItem>[1]): Promise<void> {
    return phoneStorage
      .changeItem(this.key, change)
      .then(() => {
        // Whoever writes has read.
        if (what === 'written') this.left.clear();
        else this.left.delete(what);
        this.tellRead();
      })
      .catch((error) => {
        console.error(`${this.key} cannot be ${what}:`, error);
        this.left.add(what);
        this.settle();
      });
  }
}
