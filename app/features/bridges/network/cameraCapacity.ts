import { I18n } from '#/core/text/I18n';

/** Common cameras: their resolution in 10,000 pixels, and the Mbps that each sends. */
const cameras = [
  { pixel: 200, stream: 4 },
  { pixel: 400, stream: 6 },
  { pixel: 800, stream: 12 },
];

/** The radio itself uses the rest. */
const USABLE_RATE_SHARE = 0.5;

/** Returns how many cameras of each size a link with this rate in Mbps carries. */
const cameraCapacity = (rate: number) =>
  cameras.map((camera) => ({ ...camera, cmNum: Math.floor((rate * USABLE_RATE_SHARE) / camera.stream) }));

/** The same in words, a line for each size. */
export const capacityText = (rate: number): string =>
  cameraCapacity(rate)
    .map(({ pixel, stream, cmNum }) => {
      const size = I18n.currentLocale().startsWith('zh') ? pixel : pixel / 100;
      return I18n.t('netBridgeMng.cmTitle', { pixel: size, stream, count: cmNum });
    })
    .join('\n');
