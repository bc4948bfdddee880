/** What a partner works on, numbered from 1. */
export const businessFocuses = [
  'Partner.switchingSolution',
  'Partner.businessWireless',
  'Partner.surveillance',
  'Partner.structure',
];

/**
 * Counted from 1, so the order is part of the stored data: 1 is hospitality, 7 is "others".
 * "Others" must stay last, since `OTHERS` is the length of the list.
 */
export const industries = [
  'Partner.hospitality',
  'Partner.cctv',
  'Partner.elv',
  'Partner.education',
  'Partner.government',
  'Partner.smb',
  'Partner.others',
];

/** The industry that the partner names himself. */
export const OTHERS = industries.length;

export type Focus = {
  /** 0: none chosen. */
  business: number;
  /**
   * Numbers from 1, as positions in the list `industries`.
   */
  industries: number[];
  other: string;
};

export const noFocus: Focus = { business: 0, industries: [], other: '' };

/**
 * With `industries: [7]` and `other: ' '` the focus is incomplete, because a blank name doesn't
 * count.
 */
export const isFocusComplete = ({ business, industries: chosenIndustries, other }: Focus): boolean =>
  business > 0 && chosenIndustries.length > 0 && (!chosenIndustries.includes(OTHERS) || !!other.trim());

/** A focus as the partner service stores it. */
export type FocusFields = { businessFocus?: number; industryFocus?: string; industryFocusOther?: string };

/**
 * Sorts a copy, so the form's own array keeps its order: `[3, 1]` is stored as "1,3". A name left
 * over from an earlier choice of "others" is dropped.
 */
export const toFields = ({ business, industries: chosenIndustries, other }: Focus): Required<FocusFields> => ({
  businessFocus: business,
  industryFocus: [...chosenIndustries].sort((a, b) => a - b).join(','),
  industryFocusOther: chosenIndustries.includes(OTHERS) ? other.trim() : '',
});

/**
 * Splitting an empty text gives one empty part, which becomes 0; `filter(Boolean)` removes it,
 * along with parts that are not numbers.
 */
export const fromFields = ({ businessFocus, industryFocus, industryFocusOther }: FocusFields): Focus => ({
  business: Number(businessFocus) || 0,
  industries: (industryFocus ?? '').split(',').map(Number).filter(Boolean),
  other: industryFocusOther ?? '',
});
