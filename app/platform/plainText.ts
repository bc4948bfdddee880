/** A text without the signs that only hold its words together on a screen, to be searched in or handed on. */
export const plainText = (text: string): string => text.replace(/[\u2060\u200b]/g, '');
