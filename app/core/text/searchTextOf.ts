/**
 * Removes case and accents, for searching: "camara" finds "Cámara", "turk" finds "Türkiye". Letters keep their
 * positions.
 */
export const searchTextOf = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .normalize('NFC')
    .toLowerCase()
    .replace(/[đı]/g, (letter) => (letter === 'đ' ? 'd' : 'i'));
