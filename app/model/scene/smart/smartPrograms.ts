import { sceneProgramKeyList } from '../sceneTables';

/** How a scene programme is introduced. Pictures go by their names. */
export type ProgramDisplay = {
  progarmImg: string;
  /** Pictures that follow one another. */
  SwiperImg?: string[];
  /** Stands for it where it is shared. */
  shareImg: string;
  /** Grows whenever the application sets it up in another way. */
  scVersion?: number;
};

/** Lines of the Internet: a group, and no programme of its own. */
const LINES = 'smart_wan';

const known = new Set<string>([LINES, ...Object.values(sceneProgramKeyList).map(({ key }) => key)]);

export const _initSmartProgram = (businessId?: string): ProgramDisplay => {
  if (!businessId || !known.has(businessId)) return { progarmImg: '', shareImg: '' };
  const picture = `program_${businessId}`;
  return { progarmImg: picture, shareImg: picture, scVersion: 1 };
};
