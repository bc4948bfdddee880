import { type Settings, settings } from '#/core/settings';

/** The telephone number of the maker's service; empty where there is none. */
export const serviceHotline = () => (settings as Settings & { serviceHotline?: string }).serviceHotline ?? '';
