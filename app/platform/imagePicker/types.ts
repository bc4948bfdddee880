export type PickedImage = {
  /** Can be shown, uploaded and saved as it is. */
  uri: string;
  name: string;
  mime: string;
  /** Bytes. */
  size: number;
  width: number;
  height: number;
  exif?: Record<string, unknown>;
};

export type PickOptions = {
  multiple?: boolean;
  /** 0 to 1; 1 when absent. */
  quality?: number;
  exif?: boolean;
  /** Lets the user cut the picture to this shape. Only for a single picture. */
  crop?: { width: number; height: number };
};

/** These two texts are what a failed pick rejects with. */
export const PICK_CANCELLED = 'User cancelled image selection';
export const PICK_INVALID = 'Invalid image selected';

export type ImagePicker = {
  /** From the phone's pictures. Rejects when the user cancels or picks what is no picture; never gives an empty list. */
  pickImages(options?: PickOptions): Promise<PickedImage[]>;
};
