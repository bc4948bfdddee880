import type { SchemeResult } from '../making/schemeRecords';
import { quoteText } from './quoteTexts';

/** The advantages of the wireless, switching and gateway parts of a quote. */
export type Advantages = Record<'wirelessSchemeFeatures' | 'switchSchemeFeatures' | 'gatewaySchemeFeatures', string>;

export const advantagesOf = (quote: Partial<SchemeResult>): Advantages => ({
  wirelessSchemeFeatures: quote.wirelessSchemeFeatures ?? '',
  switchSchemeFeatures: quote.switchSchemeFeatures ?? '',
  gatewaySchemeFeatures: quote.gatewaySchemeFeatures ?? '',
});

export const advantageNames = (): { value: keyof Advantages; label: string }[] => [
  { value: 'wirelessSchemeFeatures', label: quoteText('wireless') },
  { value: 'switchSchemeFeatures', label: quoteText('switching') },
  { value: 'gatewaySchemeFeatures', label: quoteText('gateway') },
];
