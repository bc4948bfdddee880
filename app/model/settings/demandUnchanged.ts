import { I18n } from '#/core/text/I18n';
import { isObjectContained } from '#/model/validators';

/** A missing flag means no: writing the whole list adds it. */
const plainValue = (value: unknown) => (value === 'false' ? '' : (value ?? ''));
const isSame = (value: unknown, otherValue: unknown) => isObjectContained(plainValue(value), plainValue(otherValue));

/**
 * Throws if another user has given one of the fields in `changes` a different value meanwhile. `shownItem`: the values
 * when the form was opened. `changes`: what the user has changed in it.
 */
export const demandUnchanged = <T extends object>(
  name: string,
  currentItem: T,
  shownItem: T,
  changes: Partial<T>,
): void => {
  const isOverwritten = (Object.keys(changes) as (keyof T)[]).some(
    (field) => !isSame(currentItem[field], shownItem[field]) && !isSame(changes[field], currentItem[field]),
  );
  if (isOverwritten) throw new Error(I18n.t('NetSceneSmart.changedMeanwhile', { name }));
};
