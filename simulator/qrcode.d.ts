/**
 * Types just the part of `qrcode` that drawing the picture needs.
 */
declare module 'qrcode' {
  type Modules = { size: number; get(row: number, column: number): number };
  export const create: (
    text: string,
    options?: { errorCorrectionLevel?: 'L' | 'M' | 'Q' | 'H' },
  ) => { modules: Modules };
}
