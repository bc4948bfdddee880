import type { OpIndexEntry } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** One thing that the search found. The screens of the index have the same form. */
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
    params?: { network?: NetworkRecord; localOnly?: boolean; fromNimbo?: boolean; [name: string]: unknown };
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
  /** Why it could not look. */
  error?: unknown;
};

export type SearchEngine = (words: string[], limit: number, offset: number) => Promise<Answer>;

/** What is found matches the first word that was typed. */
export const firstWord = ([value = '']: string[]): string => value.trim().split(/\s+/)[0] ?? '';
