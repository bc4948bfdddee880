import { I18n } from '#/core/text/I18n';
import { isObjectContained } from '#/model/validators';

/** A sign that is missing says no: whoever writes the list whole adds it. */
const said = (value: unknown) => (value === 'false' ? '' : (value ?? ''));
const isSame = (one: unknown, other: unknown) => isObjectContained(said(one), said(other));

/**
 * Fails when somebody else has changed the same meanwhile. `shown`: as the form began; `wish`: what the user has changed
 * there.
 */
export const demandUnchanged = <T extends object>(name: string, now: T, shown: T, wish: Partial<T>): void => {
  const isOverwritten = (Object.keys(wish) as (keyof T)[]).some(
    (field) => !isSame(now[field], shown[field]) && !isSame(wish[field], now[field]),
  );
  if (isOverwritten) throw new Error(I18n.t('NetSceneSmart.changedMeanwhile', { name }));
};
