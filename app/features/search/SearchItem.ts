import type { OpIndexEntry } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** A search result. The entries of the index of screens have the same form. */
export type SearchItem = Omit<OpIndexEntry, 'bigClass' | 'rstType' | 'rst'> & {
  /** The words it was found with. */
  inputKeyword?: string;
  /** Small labels under the title. */
  tags?: string[];
  bigClass: string;
  rstType: 'project' | 'url' | 'op';
  rst: {
    openMode: string;
    /** A route for "local", otherwise an address. */
    link: string;
    /** `index`: a question of the FAQ. */
    params?: { network?: NetworkRecord; localOnly?: boolean; fromNimbo?: boolean; index?: number };
    lnid?: string;
    tenantId?: number;
    sceneType?: string;
    level?: number;
    picUrl: string;
    picMode: 'local' | 'remote';
  };
};

export type SearchClass = { bigClass: string; items: SearchItem[] };

type Answer = SearchClass & {
  success: boolean;
  /** Why the search has failed. */
  error?: unknown;
};

export type SearchEngine = (words: string[], limit: number, offset: number) => Promise<Answer>;

/** Returns the first word, because only that is searched for. */
export const firstWord = ([value = '']: string[]): string => value.trim().split(/\s+/)[0] ?? '';
