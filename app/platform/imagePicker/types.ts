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

/** The error messages of a failed pick. */
export const PICK_CANCELLED = 'User cancelled image selection';
export const PICK_INVALID = 'Invalid image selected';

export type ImagePicker = {
  /**
   * Lets the user choose pictures. Rejects if he cancels or chooses another kind of file. Never returns an empty list.
   */
  pickImages(options?: PickOptions): Promise<PickedImage[]>;
};
