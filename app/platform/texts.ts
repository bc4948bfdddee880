type Translate = (key: string, params?: Record<string, string>) => string;

let translate: Translate = (key) => key;

/** Called at the start: this layer can't import the catalogue, which belongs to a higher one. */
export const speakWith = (newTranslate: Translate) => {
  translate = newTranslate;
};

export const text: Translate = (key, params) => translate(key, params);
