import * as home from './home/en';
import * as installer from './installer/en';

export const english = { installer, home };

/** A phone has all texts. */
export const fetchEnglish = async () => english;
