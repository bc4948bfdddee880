import type { NetworkTarget } from '#/model/store/NetworkTarget';

/** The props of every part of a network's page. Each part reads its own data. */
export type DetailWidgetProps = NetworkTarget;

/** Shown instead of a number that couldn't be read, never 0 or an old one. */
export const UNREAD = '–';
