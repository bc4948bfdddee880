import { I18n } from '#/core/text/I18n';
import { isObjectContained } from '#/model/validators';

/** A missing flag means no: writing the whole list adds it. */
const said = (value: unknown) => (value === 'false' ? '' : (value ?? ''));
const isSame = (one: unknown, other: unknown) => isObjectContained(said(one), said(other));

/**
 * Throws if another user has changed the same fields meanwhile. `shown`: the values when the form was opened. `wish`:
 * what the user has changed in it.
 */
export const demandUnchanged = <T extends object>(name: string, now: T, shown: T, wish: Partial<T>): void => {
  const isOverwritten = (Object.keys(wish) as (keyof T)[]).some(
    (field) => !isSame(now[field], shown[field]) && !isSame(wish[field], now[field]),
  );
  if (isOverwritten) throw new Error(I18n.t('NetSceneSmart.changedMeanwhile', { name }));
};
