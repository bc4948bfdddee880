import type { RefObject } from 'react';

export type CaptureOptions = {
  format?: 'png' | 'jpg';
  /** 0 to 1, for "jpg". */
  quality?: number;
  /** The whole content of a scroll view, not only what is in sight. */
  wholeContent?: boolean;
};

export type Screenshot = {
  /** Calls back with the picture whenever the user takes a screenshot. */
  startListener(callback: (event: { uri?: string }) => void): void;
  /** The view as a picture file. */
  captureView(view: RefObject<unknown>, options?: CaptureOptions): Promise<string>;
};
