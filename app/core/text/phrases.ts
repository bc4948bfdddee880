import { I18n } from '#/core/text/I18n';

// Each language has its own punctuation.

/** Joins a label and its value: "Model: KIV24". */
export const labelled = (label: string, value: unknown) => I18n.t('common.labelled', { label, value });

/** Matches only letters of scripts that have a full stop. */
const ENDS_WITHOUT_STOP = /[\w\u00c0-\u024f\u1e00-\u1eff\u0400-\u04ff\u4e00-\u9fff]$/;

/** Joins texts as sentences, or as "Not saved: busy" if the first one has no full stop. Empty texts are left out. */
export const sentences = (...parts: (string | null | undefined | false)[]): string =>
  parts.reduce<string>((first, next) => {
    if (!first || !next) return first || next || '';
    return ENDS_WITHOUT_STOP.test(first) ? labelled(first, next) : I18n.t('common.followed', { first, next });
  }, '');

/** Joins words to a list: "Hall, Bar, Roof". */
export const listed = (parts: readonly (string | number)[]) => parts.join(I18n.t('common.comma'));
