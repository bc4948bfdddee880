import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** What every piece of a network's page is given. It reads, fails and renews itself. */
export type DetailWidgetProps = { network: NetworkRecord; fromNimbo: boolean };

/** Stands for what could not be read: never 0, and never the figure of an earlier time. */
export const UNREAD = '–';
