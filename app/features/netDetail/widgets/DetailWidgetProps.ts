import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The props of every part of a network's page. Each part reads its own data. */
export type DetailWidgetProps = { network: NetworkRecord; fromNimbo: boolean };

/** Shown instead of a number that couldn't be read, never 0 or an old one. */
export const UNREAD = '–';
