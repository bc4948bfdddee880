/** Removes the invisible signs that keep words together on screen, for searching, copying and sharing. */
export const plainText = (text: string): string => text.replace(/[\u2060\u200b]/g, '');
