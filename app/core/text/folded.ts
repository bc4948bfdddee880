/**
 * A text as people search for it, without case and accents: "Cámara" is found by "camara", "Türkiye" by "turk". Letters
 * keep their places.
 */
export const folded = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .normalize('NFC')
    .toLowerCase()
    .replace(/[đı]/g, (letter) => (letter === 'đ' ? 'd' : 'i'));
