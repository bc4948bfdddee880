/// <reference types="node" />
import { create } from 'qrcode';
import { drawnPicture } from './drawnPicture';

const MARGIN_MODULES = 2;

/** Returns a QR code as PNG. It is only about as wide as `width`, so that all its squares have the same size. */
export const qrPicture = (text: string, width = 200): Buffer => {
  const { modules } = create(text, { errorCorrectionLevel: 'M' });
  const across = modules.size + 2 * MARGIN_MODULES;
  const at = (part: number) => Math.floor(part * across) - MARGIN_MODULES;
  const isInside = (place: number) => place >= 0 && place < modules.size;
  const shade = (x: number, y: number) => {
    const [column, row] = [at(x), at(y)];
    return isInside(column) && isInside(row) && modules.get(row, column) ? 0 : 255;
  };
  return drawnPicture(shade, across * Math.max(1, Math.round(width / across)));
};
