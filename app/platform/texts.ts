type Translate = (key: string, params?: Record<string, string>) => string;

let translate: Translate = (key) => key;

/** The catalogue stands above this layer and brings itself in when the application starts. */
export const speakWith = (given: Translate) => {
  translate = given;
};

export const text: Translate = (key, params) => translate(key, params);
