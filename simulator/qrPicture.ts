/// <reference types="node" />
import { create } from 'qrcode';
import { drawPicture } from './drawnPicture';

const MARGIN_MODULES = 2;

/** Returns a QR code as PNG. It is only about as wide as `width`, so that all its squares have the same size. */
export const drawQrCode = (text: string, width = 200): Buffer => {
  const { modules } = create(text, { errorCorrectionLevel: 'M' });
  const modulesAcross = modules.size + 2 * MARGIN_MODULES;
  const moduleAt = (part: number) => Math.floor(part * modulesAcross) - MARGIN_MODULES;
  const isInside = (index: number) => index >= 0 && index < modules.size;
  const shadeAt = (x: number, y: number) => {
    const [column, row] = [moduleAt(x), moduleAt(y)];
    return isInside(column) && isInside(row) && modules.get(row, column) ? 0 : 255;
  };
  return drawPicture(shadeAt, modulesAcross * Math.max(1, Math.round(width / modulesAcross)));
};
