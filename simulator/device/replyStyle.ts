import { createHash } from 'node:crypto';
import type { Device, Doc, World } from '../world';

// Firmware differs in how it writes the same reply. `world.replySeed` chooses the habits of each device for each
// module.

type Habit =
  /** An empty list is written as an empty record. */
  | 'emptyRecord'
  /** An empty list is left out, where clients have to expect that. */
  | 'noEmptyList'
  /** Numbers in a row are written as text. */
  | 'textForNumber'
  /** Empty texts in a row are left out. */
  | 'noEmptyText'
  /** A device's kind is written in small letters. */
  | 'smallLetters'
  /** `total` counts the whole list, also when only a part of it is asked for. */
  | 'totalOfAll'
  /** A page has 10 rows in place of 20 if the client names no size. */
  | 'shortPage'
  /** The data comes as a record, although the client would take JSON text. */
  | 'parsed';

type ModuleOfDevice = { world: World; device: Device; module: string };

/** Returns whether a device has a habit. Without a seed none has any. */
export const hasHabit = ({ world, device, module }: ModuleOfDevice, habit: Habit): boolean => {
  if (!world.replySeed) return false;
  const text = [world.replySeed, device.serialNumber, module, habit].join();
  return (createHash('md5').update(text).digest()[0] ?? 0) % 2 === 1;
};

/** The only modules in whose rows the fields are written differently. */
const FREE_ROWS = /^((ap|sta|user)_list|(loq_)?neighbor)$/;
/** Modules whose list may be missing if it is empty. */
const MAY_LACK_LIST = /^(user_list|(loq_)?neighbor|wifi_diag)$/;

const isEmptyList = (value: unknown) => Array.isArray(value) && !value.length;

/**
 * Returns the data of a reply as this device's firmware writes it. Some devices leave out empty lists, for example, or
 * write numbers as text. Without `world.replySeed`, all write alike. Only what is read (".get") differs.
 */
export const writeInStyle = (request: ModuleOfDevice, method: string, data: unknown): unknown => {
  if (!request.world.replySeed || !method.endsWith('.get')) return data;
  const has = (habit: Habit, modules = FREE_ROWS) => modules.test(request.module) && hasHabit(request, habit);
  const writesEmptyRecord = has('emptyRecord', /./);
  const lacksLists = has('noEmptyList', MAY_LACK_LIST);
  const lacksTexts = has('noEmptyText');
  const writesTextForNumber = has('textForNumber');
  const writesSmallLetters = has('smallLetters');
  const isLeftOut = (value: unknown) => (lacksLists && isEmptyList(value)) || (lacksTexts && value === '');
  const writeValue = (value: unknown, name?: string): unknown => {
    if (isEmptyList(value)) return writesEmptyRecord ? {} : [];
    if (Array.isArray(value)) return value.map((element) => writeValue(element));
    if (typeof value === 'number') return writesTextForNumber && name !== 'code' ? `${value}` : value;
    if (typeof value === 'string') return writesSmallLetters && name === 'product' ? value.toLowerCase() : value;
    if (!value || typeof value !== 'object') return value;
    const fields = Object.entries(value as Doc).filter(([, field]) => !isLeftOut(field));
    return Object.fromEntries(fields.map(([key, field]) => [key, writeValue(field, key)]));
  };
  return writeValue(data);
};
